import { exportFileName } from '../../model/file-names.ts'

/** A different file name for each picture: the second "Salida" is "Salida-2". */
export function pictureNames(titles: readonly string[]): string[] {
  const taken = new Set<string>()
  return titles.map(title => {
    const name = exportFileName(title)
    let free = name
    // Some file systems take "Salida" and "salida" for the same name.
    for (let count = 2; taken.has(free.toLowerCase()); count++) free = `${name}-${count}`
    taken.add(free.toLowerCase())
    return `${free}.png`
  })
}
