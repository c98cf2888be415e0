/** Lets the coach choose a file of the given kinds; undefined if they cancel. */
export function pickFile(accept: string): Promise<File | undefined> {
  return new Promise(resolve => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept, hidden: true })
    const done = () => {
      input.remove()
      resolve(input.files?.[0])
    }
    input.addEventListener('change', done)
    input.addEventListener('cancel', done)
    // Some browsers forget a picker that is not part of the page.
    document.body.append(input)
    input.click()
  })
}
