/**
 * What a folder needs of one that it may not import. The app provides it before the first screen; using it earlier
 * throws, since a default that does nothing would lose work without a word.
 */
export function provided<T extends object>(what: string): [T, provide: (given: T) => void] {
  let services: T | undefined
  const standIn = new Proxy({} as T, {
    get(_, name) {
      if (!services) throw new Error(`Nobody has provided ${what}.`)
      return services[name as keyof T]
    },
  })
  return [
    standIn,
    given => {
      services = given
    },
  ]
}
