const ABBREVIATION = /(?:^|\s)(?:etc|p\.ej|ej|vs|aprox|máx|núm|nº|sr|sra|dr|art|pág)$/i

/** Running text with one sentence on each line, as numbered steps want it. */
export function splitSentences(text: string): string {
  return text.split(/\r?\n/).flatMap(sentencesOf).join('\n') || text
}

function sentencesOf(line: string): string[] {
  const sentences: string[] = []
  let start = 0
  // A full stop before a blank: not one of an ellipsis, nor the point of "1.5".
  for (const { index } of line.matchAll(/(?<!\.)\.(?=\s)/g)) {
    if (ABBREVIATION.test(line.slice(start, index))) continue
    sentences.push(line.slice(start, index + 1))
    start = index + 1
  }
  return [...sentences, line.slice(start)].map(sentence => sentence.trim()).filter(Boolean)
}
