import { newCanvas } from '../../../common/image.ts'
import { type Block, type BlockPhase, newBlock, type TextMode } from '../../core/blocks/block.ts'
import type { BlockType } from '../../core/blocks/catalogues.ts'
import { todayIso } from '../../core/time/dates.ts'
import type { ReportInput } from '../pdf/report-input.ts'

/** A session with one of everything that a report can show. */
export function sampleSession(): ReportInput {
  const boards = [0, 1, 2, 3].map(paintSampleBoard)
  const block = (type: BlockType, name: string, board: number): Block => ({
    ...newBlock(type, 10),
    id: name,
    name,
    cats: ['Blocaje'],
    text: 'El portero parte del centro y se desplaza para blocar los balones que le lanzan a los lados. Tras cada blocaje devuelve el balón y recupera la posición.',
    dmode: 'text',
    vars: '3 series de 6 repeticiones',
    setup: 'Portero junto al palo; auxiliares en los conos.',
    gk: 1,
    aux: 2,
    mats: [
      { name: 'Conos', e: '', n: 4 },
      { name: 'Balones', e: '', n: 6 },
    ],
    img: boards[board]!,
  })
  const phase = (id: string, board: number, dmode: TextMode, ...lines: string[]): BlockPhase => ({
    id,
    img: boards[board]!,
    dmode,
    text: lines.join('\n'),
  })
  return {
    team: 'Juvenil A',
    title: 'Sesión de ejemplo',
    date: todayIso(),
    time: '18:00',
    camp: 'Campo 2',
    blocks: [
      block('calentamiento', 'Desplazamientos con balón', 0),
      block('calentamiento', 'Pase y devolución', 1),
      { ...block('principal', 'Blocaje frontal con dos pizarras', 2), ph: [phase('f1', 3, 'text')] },
      {
        ...block('principal', 'Circuito de blocaje, caída y pase', 0),
        cx: true,
        cor: true,
        ph: [
          phase('a', 1, 'steps', 'El auxiliar lanza al primer palo.', 'El portero bloca y se levanta.'),
          phase('b', 2, 'steps', 'Pase raso al compañero.', 'Segundo balón al otro lado.'),
          phase('c', 3, 'text', 'Repetir cambiando el lado.'),
        ],
      },
      block('calma', 'Estiramientos en el área', 3),
    ],
  }
}

/** Paints the penalty area from above. `index` decides where the helpers stand and where the shot goes. */
function paintSampleBoard(index: number): string {
  const [canvas, pen] = newCanvas(1000, 640)
  const fill = (colour: string, path: string) => {
    pen.fillStyle = colour
    pen.fill(new Path2D(path))
  }
  const stroke = (colour: string, width: number, path: string) => {
    Object.assign(pen, { strokeStyle: colour, lineWidth: width, lineCap: 'round', lineJoin: 'round' })
    pen.stroke(new Path2D(path))
  }
  const token = (colour: string, x: number, y: number) => {
    const disc = `M${x - 26} ${y}a26 26 0 1 0 52 0a26 26 0 1 0 -52 0`
    fill(colour, disc)
    stroke('#FFFFFF', 4, disc)
  }
  const write = (text: string, font: string, x: number, y: number) => {
    Object.assign(pen, { fillStyle: '#FFFFFF', font: `${font} Barlow, sans-serif` })
    pen.fillText(text, x, y)
  }

  fill('#2d5a3d', 'M0 0h1000v640H0z')
  for (const y of [100, 300, 500]) fill('#FFFFFF0D', `M0 ${y}h1000v100H0z`)
  stroke(
    '#FFFFFF',
    4,
    'M0 70h1000M110 70v330h780V70M325 70v110h350V70M430 70V30h140v40M360 400a178 178 0 0 0 280 0',
  )

  const aside = 290 - 40 * index
  token('#F5C518', 500, 115)
  for (const x of [500 - aside, 500 + aside]) token('#3FB36B', x, 300)
  token('#17202A', 500, 540)

  const colour = index % 2 ? '#FFFFFF' : '#FF6B5B'
  const [dx, dy] = [90 * index - 135, -390]
  pen.translate(500, 540)
  pen.rotate(Math.atan2(dy, dx))
  const tip = Math.hypot(dx, dy)
  stroke(colour, 10, `M44 0H${tip - 30}`)
  fill(colour, `M${tip} 0l-40 -20v40z`)
  pen.resetTransform()

  fill('#101814D9', 'M24 520h250v96H24z')
  write('Leyenda', '700 26px', 42, 556)
  stroke('#FFFFFF', 6, 'M45 588h60')
  write('Pase raso', '500 24px', 124, 596)
  return canvas.toDataURL('image/jpeg', 0.8)
}
