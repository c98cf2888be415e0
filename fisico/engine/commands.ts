import { SCENES } from './catalogue.ts'
import { mirrorSheet, resetPoses } from './mirror.ts'
import { addMaterial, attachHint } from './placing.ts'
import { stopAnim } from './player.ts'
import type { Point } from './points.ts'
import { handlesOf } from './scene-handles.ts'
import { addScene } from './scene-pose.ts'
import type { FigureSheet, Ground } from './sheet.ts'
import { swapSides, VIEWN, type View } from './skeleton.ts'
import { refit, render } from './stage.ts'
import { editor, ensureFrame, hooks, poseOf, saveDraft, snap } from './state.ts'
import { changeView } from './views.ts'

/** Changes the sheet as one undo step. Also stops the movement, repaints, and saves the draft. */
export function edit(change: (sheet: FigureSheet) => void, show: () => void = render): void {
  stopAnim()
  snap()
  change(editor.ex)
  show()
  saveDraft()
}

export function undo(): void {
  travel(editor.hist, editor.fut)
}

export function redo(): void {
  travel(editor.fut, editor.hist)
}

/** Shows the sheet that has replaced another: without zoom, and in its start pose if it has no other. */
export function refresh(): void {
  if (!editor.ex.frames.fin) editor.frame = 'ini'
  editor.zf = 1
  editor.ox = 0
  editor.oy = 0
  refit()
  hooks.renderBottomSheet()
  saveDraft()
}

/** Puts the mannequin back in the middle, with bones of the standard length. */
export function resetFig(): void {
  edit(sheet => {
    ensureFrame()
    resetPoses(sheet, editor.frame)
    editor.free = false
  }, refit)
}

export function doMirror(): void {
  edit(mirrorSheet, refit)
}

/** Swaps the near arm and leg with the far ones. */
export function swapLimbs(): void {
  edit(() => {
    ensureFrame()
    swapSides(poseOf(editor.frame), ['codo', 'mano', 'rodilla', 'pie'])
  })
}

export function setVista(view: View): void {
  if (view === editor.ex.vista) return
  edit(sheet => {
    changeView(sheet, view)
    editor.sel = null
    if (!sheet.frames.fin) editor.frame = 'ini'
  }, refit)
  hooks.toast(VIEWN[view])
}

/** Puts a scene of the tool panel on the sheet: with `add` beside the other scenes, else in their place. */
export function placeScene(ground: Ground, index: number, add: boolean): void {
  const choice = SCENES.find(({ g }) => g === ground)?.list[index]
  if (!choice) return
  edit(sheet => {
    ensureFrame()
    const item = addScene(sheet, poseOf(editor.frame), ground, choice, add)
    select(item.id)
    const adjustable = handlesOf(item, sheet.vista).length > 0
    hooks.toast(choice.n + (adjustable ? ': arrastra los puntos naranjas para ajustarla' : ''))
  }, refit)
}

export function addMatAt(kind: string, at: Point): void {
  edit(sheet => {
    ensureFrame()
    const item = addMaterial(sheet, poseOf(editor.frame), kind, at, editor.magnet)
    select(item.id)
    hooks.toast(attachHint(item))
  })
}

/** Selects an item, and closes the bottom sheet, which would hide it. */
function select(id: string): void {
  editor.sel = { t: 'i', id }
  closeBottomSheet()
}

/** Closes the bottom sheet. Returns whether one was open. */
export function closeBottomSheet(): boolean {
  if (!editor.bottomSheet) return false
  editor.bottomSheet = null
  hooks.renderBottomSheet()
  return true
}

/**
 * Undo and redo leave the sheet's id and name as they are. Saving and typing a name are no undo steps, so undoing a
 * joint's move would otherwise bring back an older id or name.
 */
function travel(from: string[], to: string[]): void {
  const step = from.pop()
  if (step === undefined) return
  stopAnim()
  to.push(JSON.stringify(editor.ex))
  const { id, nombre } = editor.ex
  editor.ex = { ...(JSON.parse(step) as FigureSheet), id, nombre }
  editor.sel = null
  refresh()
}
