import { svg } from '../../common/markup.ts'
import { editor, hooks } from '../engine/state.ts'
import { button, switchRow } from './controls.ts'
import { mark, part, write } from './dom.ts'
import { downloadPng } from './export-actions.ts'
import { exportSvg, type FigureExportSettings, ratioOf } from './export-card.ts'
import { changeExpo, expo } from './export-settings.ts'
import { icon } from './icons.ts'

type Field = 'fr' | 'ar' | 'bg'
type Choices<F extends Field> = readonly (readonly [value: FigureExportSettings[F], label: string])[]

const POSES: Choices<'fr'> = [
  ['ini', 'Inicio'],
  ['fin', 'Final'],
  ['both', 'Las dos'],
  ['sup', 'Superpuestas'],
]
const SHAPES: Choices<'ar'> = [
  ['1:1', '1:1'],
  ['4:3', '4:3'],
  ['3:4', '3:4'],
]
const GROUNDS: Choices<'bg'> = [
  ['w', 'Blanco'],
  ['t', 'Crema'],
  ['e', 'Como el editor'],
]
const SWITCHES = [
  ['floor', 'Suelo'],
  ['grid', 'Cuadrícula'],
  ['dots', 'Puntos del maniquí'],
] as const

const PREVIEW_WIDTH = 132

/** The bottom sheet "Descargar imagen": the settings of the picture, and a preview of it. */
export const exportSheet = {
  title: 'Descargar imagen',

  body() {
    const poses = editor.ex.frames.fin ? POSES : POSES.slice(0, 1)
    return svg`<div class="export-top"><div class="preview" aria-hidden="true"></div>
<div>${choicesHtml('fr', 'Qué postura', poses)}${choicesHtml('ar', 'Recuadro', SHAPES)}</div></div>
${choicesHtml('bg', 'Fondo del dibujo', GROUNDS)}
<h3>Incluir</h3>${SWITCHES.map(([field, label]) => switchRow(field, label))}
${button('download', svg`${icon('download')}Descargar PNG`, { look: 'main' })}`
  },

  /** Shows the current settings in the existing controls, and in the preview. */
  follow(sheet: HTMLElement) {
    for (const choice of sheet.querySelectorAll<HTMLElement>('[data-value]'))
      mark(choice, 'aria-pressed', expo[choice.dataset.do as Field] === choice.dataset.value)
    for (const [field] of SWITCHES) mark(part(sheet, `[data-do=${field}]`), 'aria-checked', expo[field])
    const preview = part(sheet, '.preview')
    preview.style.height = `${Math.round(PREVIEW_WIDTH / ratioOf(expo))}px`
    write(preview, exportSvg(editor.ex, expo, 300).svg)
  },

  run: {
    fr: choose,
    ar: choose,
    bg: choose,
    floor: () => changeSettings({ floor: !expo.floor }),
    grid: () => changeSettings({ grid: !expo.grid }),
    dots: () => changeSettings({ dots: !expo.dots }),
    async download(pressed: HTMLElement) {
      if (pressed.ariaBusy) return
      pressed.ariaBusy = 'true'
      // Lets the browser show the button as busy first: making the picture blocks the page.
      await new Promise(resolve => setTimeout(resolve, 30))
      await downloadPng().finally(() => {
        pressed.ariaBusy = null
      })
    },
  },
}

function choicesHtml<F extends Field>(field: F, title: string, choices: Choices<F>) {
  return svg`<h3>${title}</h3><div class="segments segments-${choices.length}" role="group" aria-label="${title}">${choices.map(
    ([value, label]) => svg`<button type="button" data-do="${field}" data-value="${value}">${label}</button>`,
  )}</div>`
}

function choose({ dataset }: HTMLElement): void {
  changeSettings({ [dataset.do!]: dataset.value })
}

function changeSettings(change: Partial<FigureExportSettings>): void {
  changeExpo({ ...change, ...(!editor.ex.frames.fin && { fr: 'ini' }) })
  hooks.renderBottomSheet()
}
