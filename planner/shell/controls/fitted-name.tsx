import { type ComponentProps, useLayoutEffect, useRef } from 'react'

interface FittedNameProps extends Omit<ComponentProps<'span'>, 'children'> {
  nombre: string
}

/** A name on one line. Where it has no room its long words are shortened; the whole name is its tooltip. */
export function FittedName({ nombre, style, ...rest }: FittedNameProps) {
  const span = useRef<HTMLSpanElement>(null)
  useLayoutEffect(() => {
    const element = span.current!
    const adjust = () => {
      if (!element.isConnected) return
      if (element.textContent !== nombre) element.textContent = nombre
      if (overflows(element)) element.textContent = abbreviateWords(nombre)
    }
    // Only on the first render. After later ones, the observer's first call does it, without a second layout of the page.
    if (!element.textContent) adjust()
    // The room and the fonts may still change.
    const size = new ResizeObserver(adjust)
    size.observe(element)
    document.fonts.addEventListener('loadingdone', adjust)
    window.addEventListener('resize', adjust)
    const timers = [150, 600, 1500].map(delay => setTimeout(adjust, delay))
    return () => {
      size.disconnect()
      document.fonts.removeEventListener('loadingdone', adjust)
      window.removeEventListener('resize', adjust)
      timers.forEach(clearTimeout)
    }
  })
  return (
    <span
      {...rest}
      ref={span}
      title={nombre}
      style={{
        display: 'inline-block',
        maxWidth: '100%',
        overflow: 'hidden',
        whiteSpace: 'nowrap',
        ...style,
      }}
    />
  )
}

/** Whether the content is wider than its box, if only by a fraction of a pixel. */
function overflows(element: HTMLElement): boolean {
  if (element.scrollWidth > element.clientWidth) return true
  const content = document.createRange()
  content.selectNodeContents(element)
  return content.getBoundingClientRect().width - element.getBoundingClientRect().width > 0.1
}

/** "Infantil Norte" → "Inf. Norte" */
export function abbreviateWords(text: string): string {
  return text.trim().split(/\s+/).map(abbreviate).join(' ')
}

const VOWEL = /[aeiouáéíóúü]/i

function abbreviate(word: string): string {
  if (word.length <= 3 || /\d/.test(word)) return word
  // Three letters if the third is a consonant before a vowel ("Inf."), else four ("Alev.", "Benj.").
  const length = VOWEL.test(word[2]!) || !VOWEL.test(word[3]!) ? 4 : 3
  return word.length <= length + 1 ? word : `${word.slice(0, length)}.`
}
