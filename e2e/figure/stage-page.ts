import '../../public/fisico/base.css'
import * as commands from '../../fisico/engine/commands.ts'
import { mountStage } from '../../fisico/engine/mount.ts'
import { play } from '../../fisico/engine/player.ts'
import { startPen } from '../../fisico/engine/pointer/pointer.ts'
import { blank, normalizeSheet, sample } from '../../fisico/engine/sheet.ts'
import { refit, render } from '../../fisico/engine/stage.ts'
import { editor, hooks } from '../../fisico/engine/state.ts'

/** Shows the stage alone, and notes in `heard` what it would tell the page around it. */
const box = document.getElementById('app')!
box.style.cssText = 'position:relative;height:100%'
const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
svg.style.cssText = 'width:100%;height:100%;background:var(--stg)'
box.append(svg)

const heard = { toasts: [] as string[], strokes: [] as number[][][], vibrations: [] as number[], renders: 0 }
hooks.toast = message => heard.toasts.push(message)
hooks.finishPen = stroke => heard.strokes.push(stroke)
hooks.toolDown = at => {
  if (editor.tool === 'pen') startPen(at)
  return true
}
hooks.afterRender = () => {
  heard.renders++
}
Object.defineProperty(navigator, 'vibrate', {
  value: (ms: number) => heard.vibrations.push(ms),
  configurable: true,
})

function start(sheet = blank()) {
  editor.ex = normalizeSheet(sheet)!
  Object.assign(editor, { frame: 'ini', sel: null, hist: [], fut: [], tool: null, zf: 1, ox: 0, oy: 0 })
  heard.toasts = []
  commands.refresh()
}

mountStage(svg, box)
start()

const tools = { ...commands, editor, heard, play, refit, render, blank, sample, start }
export type Figure = typeof tools
declare global {
  var figure: Figure
}
globalThis.figure = tools
