/** "1 pizarra", "3 pizarras". */
export function counted(count: number, word: string): string {
  return `${count} ${plural(word, count)}`
}

export function plural(word: string, count: number): string {
  return count === 1 ? word : `${word}s`
}
