/** The list with one element at another place; the same list when there is none at `from`. */
export function moveItem<T>(list: T[], from: number, to: number): T[] {
  if (!(from in list)) return list
  return list.toSpliced(from, 1).toSpliced(to, 0, list[from]!)
}
