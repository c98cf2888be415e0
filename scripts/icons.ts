import { writeFileSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { brandMark } from '../common/brand.ts'
import { svg } from '../common/markup.ts'
import { findChromium } from './chromium.mjs'

/** Makes every app's icon from the one mark: `npm run icons` after a change of it. */
const APPS = [
  { folder: 'public/static', ground: '#e8601c', angle: '#111111', disc: '#ffffff' },
  { folder: 'public/static/tesel', ground: '#0b1a11', angle: '#ffffff', disc: '#f2c230' },
  { folder: 'public/static/fisico', ground: '#f4f2ef', angle: '#1d1d1f', disc: '#e8601c' },
]
const SIZES = { 'apple-touch-icon.png': 180, 'icon-192.png': 192, 'icon-512.png': 512 }

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
for (const { folder, ground, angle, disc } of APPS) {
  const mark = brandMark(angle, disc)
  // The page's icon has round corners; systems that install an icon cut their own shape out of the full square.
  const icon = (radius: number, scale: number) =>
    svg`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48"><rect width="48" height="48" rx="${radius}" fill="${ground}"/><g transform="translate(24 24) scale(${scale}) translate(-24 -24)">${mark}</g></svg>`
  writeFileSync(`${folder}/icon.svg`, `${icon(10, 0.68)}\n`)
  for (const [name, size] of Object.entries(SIZES)) {
    await page.setViewportSize({ width: size, height: size })
    await page.setContent(`<style>body{margin:0}svg{display:block;width:100vw}</style>${icon(0, 0.62)}`)
    await page.screenshot({ path: `${folder}/${name}` })
  }
}
await browser.close()
