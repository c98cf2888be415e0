import { readFileSync } from 'node:fs'
import { pathToFileURL } from 'node:url'
import { chromium } from '@playwright/test'
import { type Markup, svg } from '../common/markup.ts'
import { findChromium } from './chromium.mjs'

/**
 * Paints drawings with their names into one PNG, for people to look at:
 *
 *     npm run sheet -- tesel/model/materials.sheet.ts sheets/materials.png
 *
 * The module's default export is a `ContactSheet`.
 */
export interface ContactSheet {
  title: string
  /** Each drawing is a complete `<svg>` element. */
  drawings: readonly { name: string; drawing: Markup | string }[]
  /** Width and height of one drawing in pixels. */
  cell?: readonly [number, number]
  columns?: number
  background?: string
  ink?: string
}

export async function paintSheet(sheet: ContactSheet, file: string): Promise<void> {
  const { title, drawings, cell = [150, 150], columns = 8, background = '#f4f2ef', ink = '#1b1a18' } = sheet
  const figures = drawings.map(
    ({ name, drawing }) => `<figure><div>${drawing}</div><figcaption>${svg`${name}`}</figcaption></figure>`,
  )
  const html = `<!doctype html><meta charset="utf-8"><style>
    ${FONTS.map(fontFace).join('')}
    body{margin:24px;background:${background};color:${ink};font:600 13px/1.25 Barlow,Arial,sans-serif;width:max-content}
    main{display:grid;grid-template-columns:repeat(${columns},${cell[0]}px);gap:18px 14px}
    figure{margin:0;text-align:center}
    div{width:${cell[0]}px;height:${cell[1]}px}
    div>svg{width:100%;height:100%}
    figcaption{margin-top:4px;overflow-wrap:anywhere}
  </style><h1>${svg`${title}`}</h1><main>${figures.join('')}</main>`
  const browser = await chromium.launch({ executablePath: findChromium() })
  try {
    const page = await browser.newPage({ deviceScaleFactor: 1.5 })
    await page.setContent(html)
    const box = await page.locator('body').boundingBox()
    await page.setViewportSize({ width: Math.ceil(box!.width) + 48, height: Math.ceil(box!.height) + 48 })
    await page.screenshot({ path: file, fullPage: true })
  } finally {
    await browser.close()
  }
}

/** The apps' fonts, so that letters in a drawing look as they do in the app. */
const FONTS = [
  ['Barlow', 'barlow', 500],
  ['Barlow', 'barlow', 600],
  ['Barlow', 'barlow', 700],
  ['Barlow', 'barlow', 800],
  ['Barlow Condensed', 'barlow-condensed', 600],
  ['Barlow Condensed', 'barlow-condensed', 700],
] as const

function fontFace([family, name, weight]: (typeof FONTS)[number]): string {
  const file = readFileSync(
    `node_modules/@fontsource/${name}/files/${name}-latin-${weight}-normal.woff2`,
    'base64',
  )
  return `@font-face{font-family:'${family}';font-weight:${weight};src:url(data:font/woff2;base64,${file})}`
}

if (import.meta.url === pathToFileURL(process.argv[1]!).href) {
  const [module, file] = process.argv.slice(2)
  if (!module || !file) throw new Error('Name a module and the picture: npm run sheet -- <module> <file.png>')
  const { default: sheet } = await import(pathToFileURL(module).href)
  await paintSheet(sheet, file)
  console.log(`${sheet.drawings.length} drawings in ${file}`)
}
