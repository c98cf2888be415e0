/**
 * Lets a source folder use functions of another one that it may not import. `app/` provides them before the first screen.
 * Using them earlier throws: a default that does nothing would silently lose work.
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
