/**
 * Refuses files that are dragged onto the page: Safari and Firefox would open them in its place. Texts can still be dropped into
 * fields.
 */
export function refuseDroppedFiles(): void {
  for (const type of ['dragenter', 'dragover', 'drop'] as const)
    window.addEventListener(type, event => {
      if (!event.dataTransfer?.types.includes('Files')) return
      event.preventDefault()
      event.dataTransfer.dropEffect = 'none'
    })
}
