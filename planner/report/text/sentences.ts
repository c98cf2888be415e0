/**
 * Finds the full stops that end a sentence: a blank or nothing follows them. It leaves out those of abbreviations, such as
 * "p. ej.", and of a number with which a line begins, such as "1.".
 */
export const FULL_STOP =
  /(?<!(?<!\p{L})(?:etc|p\.ej|p(?=\.\s*ej)|ej|vs|aprox|máx|núm|nº|sr|sra|dr|art|pág)|(?:^|\n)\s*\d+)\.(?=\s|$)/giu

/** Running text with one sentence on each line, as numbered steps want it. */
export function splitSentences(text: string): string {
  return text.split(/\r?\n/).flatMap(sentencesOf).join('\n') || text
}

function sentencesOf(line: string): string[] {
  const sentences: string[] = []
  let start = 0
  for (const { index } of line.matchAll(FULL_STOP)) {
    const isEllipsis = line[index - 1] === '.'
    if (isEllipsis) continue
    sentences.push(line.slice(start, index + 1))
    start = index + 1
  }
  return [...sentences, line.slice(start)].map(sentence => sentence.trim()).filter(Boolean)
}
