import { writeFileSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { brandMark } from '../common/brand.ts'
import { type Markup, svg } from '../common/markup.ts'
import { appIcon } from '../tesel/model/assets.ts'
import { findChromium } from './chromium.mjs'

/** Makes the apps' icon files from their drawings. Run `npm run icons` after changing one of these. */
const APPS: Record<string, (scale: number) => Markup> = {
  'public/static': mark('#e8601c', '#111111', '#ffffff'),
  'public/static/tesel': () => appIcon('tesel'),
  'public/static/fisico': mark('#f4f2ef', '#1d1d1f', '#e8601c'),
}
const SIZES = { 'apple-touch-icon.png': 180, 'icon-192.png': 192, 'icon-512.png': 512 }

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
for (const [folder, drawing] of Object.entries(APPS)) {
  const icon = (scale: number) =>
    svg`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48">${drawing(scale)}</svg>`
  writeFileSync(`${folder}/icon.svg`, `${icon(0.68)}\n`)
  for (const [name, size] of Object.entries(SIZES)) {
    await page.setViewportSize({ width: size, height: size })
    // The page's icon has round corners; systems that install an icon cut their own shape out of the full square.
    await page.setContent(
      `<style>body{margin:0}svg{display:block;width:100vw}rect{rx:0}</style>${icon(0.62)}`,
    )
    await page.screenshot({ path: `${folder}/${name}` })
  }
}
await browser.close()

/** The brand's mark, `scale` times its size, in the middle of a coloured square. */
function mark(ground: string, angle: string, disc: string): (scale: number) => Markup {
  return scale =>
    svg`<rect width="48" height="48" rx="10" fill="${ground}"/><g transform="translate(24 24) scale(${scale}) translate(-24 -24)">${brandMark(angle, disc)}</g>`
}
