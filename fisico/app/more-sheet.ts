import { svg } from '../../common/markup.ts'
import { closeBottomSheet, edit, swapLimbs } from '../engine/commands.ts'
import { preset } from '../engine/presets.ts'
import { copyPose } from '../engine/skeleton.ts'
import { refit } from '../engine/stage.ts'
import { editor, hooks } from '../engine/state.ts'
import { button } from './controls.ts'
import { copyPng } from './export-actions.ts'
import { expo } from './export-settings.ts'
import { type IconName, icon } from './icons.ts'
import { ask } from './question.ts'
import { toast } from './toast.ts'
import { choosePhoto } from './tracing-photo.ts'

/** "Más opciones": pictures, and what is done to the drawing as a whole. */
export const moreSheet = {
  title: 'Más opciones',

  body: () => svg`<h3>Imagen</h3>
${button('openExport', svg`${icon('download')}<span>Descargar imagen PNG<small>Abre la vista previa</small></span>`, { look: 'main' })}
${button('copyPicture', svg`${icon('copy')}Copiar imagen`)}
<h3>Dibujo</h3><div class="actions">${ACTIONS.map(
    ([run, name, label, offered]) =>
      (offered?.() ?? true) &&
      svg`<button type="button" data-do="${run}">${icon(name)}<span>${label}</span></button>`,
  ).filter(Boolean)}</div>`,

  run: {
    openExport() {
      if (!editor.ex.frames.fin) expo.fr = 'ini'
      editor.bottomSheet = 'exportar'
      hooks.renderBottomSheet()
    },
    copyPicture: () => void copyPng(),
    startAgain() {
      closeBottomSheet()
      askToStartAgain()
    },
    tracePhoto: choosePhoto,
    centre() {
      Object.assign(editor, { zf: 1, ox: 0, oy: 0 })
      refit()
    },
    swapLimbs,
    copyStart() {
      edit(({ frames }) => {
        frames.fin = copyPose(frames.ini)
        editor.frame = 'fin'
        editor.sel = null
      }, refit)
      closeBottomSheet()
      toast('La postura final ahora es igual que la de inicio')
    },
  },
}

const ACTIONS: readonly (readonly [
  run: keyof typeof moreSheet.run,
  icon: IconName,
  label: string,
  offered?: () => boolean,
])[] = [
  ['startAgain', 'refresh', 'Empezar de cero'],
  ['tracePhoto', 'photo', 'Foto de calco'],
  ['centre', 'focus-centered', 'Centrar dibujo'],
  ['swapLimbs', 'arrows-exchange', 'Cambiar lado', () => editor.ex.vista === 'lado'],
  ['copyStart', 'copy', 'Igualar Final a Inicio', () => !!editor.ex.frames.fin],
]

function askToStartAgain(): void {
  ask(
    '¿Empezar el dibujo de cero?',
    'Se quita todo (escenas, material, flechas, textos, ángulos, rastros y la postura final) y el maniquí vuelve a estar de pie. El nombre se mantiene. Puedes deshacerlo.',
    [['Empezar de cero', startAgain, 'pri'], ['Cancelar']],
  )
}

function startAgain(): void {
  edit(sheet => {
    Object.assign(sheet, {
      items: [],
      arrows: [],
      texts: [],
      trails: [],
      arcs: [],
      suelo: null,
      dir: 1,
      frames: { ini: preset('pie', sheet.vista), fin: null },
    })
    Object.assign(editor, { frame: 'ini', sel: null, free: false, zf: 1, ox: 0, oy: 0 })
  }, refit)
}
