import { useLayoutEffect } from 'react'

/** The root element has this class while the caller is mounted. */
export function useRootClass(name: string): void {
  useLayoutEffect(() => {
    document.documentElement.classList.add(name)
    return () => document.documentElement.classList.remove(name)
  }, [name])
}
