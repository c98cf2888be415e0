/** Keeps the buttons at the end of a dialog in view, one above the other, while its content scrolls. */
export function stickFooter(box: HTMLElement): void {
  for (const row of box.querySelectorAll<HTMLElement>(':scope > .dfoot')) {
    row.classList.remove('dfoot')
    row.style.bottom = row.style.zIndex = ''
  }
  const children = [...box.children] as HTMLElement[]
  const footer = children.slice(children.findLastIndex(child => !child.matches('button, .lvb, .nmbtns')) + 1)
  // `bottom` of a sticky element counts from inside the box's padding, which includes the safe area.
  const padding = Number.parseFloat(getComputedStyle(box).paddingBottom) || 0
  let room = 8
  for (const [place, row] of [...footer.entries()].reverse()) {
    row.classList.add('dfoot')
    row.style.bottom = `calc(${room - padding}px + env(safe-area-inset-bottom, 0px))`
    row.style.zIndex = String(3 + place)
    room += row.offsetHeight + 12
  }
  // A field that gets the focus is scrolled clear of the buttons.
  box.style.scrollPaddingBottom = `${room + 12}px`
  markMoreBelow(box)
}

/** The buttons get an edge while they cover content: without one a long form looks complete. */
export function markMoreBelow(box: HTMLElement): void {
  box.toggleAttribute('data-more', box.scrollHeight - box.scrollTop - box.clientHeight > 24)
}
