import { useMemo } from 'react'
import type { Markup } from '../../../common/markup.ts'

/** Shows a picture that is given as the markup of one `svg` element. Any other text shows nothing. */
export function InlineSvg({ html, className }: { html: Markup | string; className?: string }) {
  const markup = String(html)
  const picture = useMemo(() => parseInlineSvg(markup), [markup])
  if (!picture) return null
  const { className: own, ...attributes } = picture.attributes
  const classes = [own, className].filter(Boolean).join(' ')
  return (
    <svg
      aria-hidden="true"
      {...attributes}
      className={classes || undefined}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: pictures are made by the markup template, which escapes
      dangerouslySetInnerHTML={{ __html: picture.inner }}
    />
  )
}

/** The attributes, as React names them, and the content of a text that is exactly one `svg` element. */
export function parseInlineSvg(markup: string): { attributes: SvgAttributes; inner: string } | null {
  const [, opening, inner] = /^\s*<svg\b([^>]*)>([\s\S]*)<\/svg>\s*$/.exec(markup) ?? []
  if (opening === undefined || inner === undefined) return null
  const attributes: SvgAttributes = {}
  for (const [, name, value] of opening.matchAll(/([\w:-]+)="([^"]*)"/g))
    attributes[svgAttrName(name!)] = name === 'style' ? styleMap(value!) : value!
  return { attributes, inner }
}

type SvgAttributes = Record<string, string | Record<string, string>>

function svgAttrName(name: string): string {
  if (/^(data|aria)-/.test(name)) return name
  return name === 'class' ? 'className' : camelCase(name)
}

function styleMap(text: string): Record<string, string> {
  const rules = text.split(';').filter(rule => rule.trim())
  return Object.fromEntries(
    rules.map(rule => {
      const colon = rule.indexOf(':')
      return [camelCase(rule.slice(0, colon).trim()), rule.slice(colon + 1).trim()]
    }),
  )
}

function camelCase(name: string): string {
  return name.replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase())
}
