import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'
import { localCloud } from './cloud/vite-plugin.ts'
import { brandMark } from './common/brand.ts'
import { offlineBoard } from './tesel/app/offline/vite-plugin.ts'

const here = import.meta.dirname
const MARK = brandMark('#111111', '#ffffff')
const page = (path: string) => resolve(here, 'public', path)

export default defineConfig({
  root: 'public',
  // Addresses stay relative: the same build serves a site's sub-folder and the native shell.
  base: './',
  publicDir: page('static'),
  envDir: here,
  resolve: {
    // The pages load code as `/planner/…`, but these folders lie beside Vite's root, not in it.
    alias: [
      {
        find: /^\/(planner|common|tesel\/\w+|fisico\/\w+)\/(?=.*\.(tsx?|css)(\?|$))/,
        replacement: `${here}/$1/`,
      },
    ],
  },
  plugins: [
    react(),
    localCloud(),
    offlineBoard(page('static')),
    // The mark is drawn into the page itself, so that it shows before anything else has loaded.
    { name: 'brand-mark', transformIndexHtml: html => html.replace('%BRAND_MARK%', String(MARK)) },
    // It stands in each page itself, as it has to run where a script can't be loaded.
    {
      name: 'missing-script',
      // The dev server refuses a script with a mistake in it, and shows the mistake on the page.
      apply: 'build',
      transformIndexHtml: () => [
        { tag: 'script', children: readFileSync(page('missing-script.js'), 'utf8') },
      ],
    },
  ],
  server: { host: true, fs: { allow: [here] } },
  build: {
    // With VELMAR_DIST, two people who share a checkout build into folders of their own.
    outDir: resolve(here, process.env.VELMAR_DIST || 'dist'),
    emptyOutDir: true,
    // The PDF renderer with its worker is far above the 500 kB from which the tool would warn.
    chunkSizeWarningLimit: 1900,
    rolldownOptions: {
      // The PDF writer would fetch these to print HTML and SVG, which no report does.
      external: ['html2canvas', 'dompurify', 'canvg'],
      input: {
        planner: page('index.html'),
        tesel: page('tesel/index.html'),
        fisico: page('fisico/index.html'),
      },
    },
  },
})
