import type { Block } from '../../core/blocks/block.ts'
import {
  fitPicture,
  materialLines,
  materialsBox,
  REPETITIONS,
  SETUP,
  SHRINKING,
  type Shrinking,
  sectionHeading,
  stepsOf,
  titleStrip,
} from './exercise-pieces.ts'
import { cutLines, filledTexts, paintLines } from './lines.ts'
import { type Font, pitchOf, type ReportImage } from './pen.ts'
import type { Piece, ReportTools } from './report.ts'

/** An exercise with its pictures, texts and materials, as large as the height allows. */
export function normalExerciseBlock(
  report: ReportTools,
  block: Block,
  number: number,
  width: number,
  maxHeight: number,
): Piece {
  const strip = titleStrip(report, block, number, width)
  const content = fittedContent(report, block, width, maxHeight - strip.height - 1)
  return {
    height: strip.height + content.height + 1,
    isCut: content.isCut,
    paint(x, y) {
      strip.paint(x, y)
      content.paint(x, y + strip.height)
    },
  }
}

function fittedContent(report: ReportTools, block: Block, width: number, maxHeight: number): Piece {
  for (const shrinking of SHRINKING) {
    const content = contentOf(report, block, width, sizesOf(report, shrinking))
    if (content.height <= maxHeight) return content
  }
  return contentOf(report, block, width, sizesOf(report, SHRINKING.at(-1)!), maxHeight)
}

/** Fits a column into the height. If it is too high, the longest texts lose their ends, so that short ones stay whole. */
function fittedColumn(column: (mostRows: number) => Piece, maxHeight: number): Piece {
  const whole = column(Number.POSITIVE_INFINITY)
  if (whole.height <= maxHeight) return whole
  // Each row is higher than 3 mm, so no more rows than these can fit.
  for (let rows = Math.ceil(maxHeight / 3); ; rows--) {
    const cut = column(Math.max(rows, 1))
    if (cut.height <= maxHeight || rows <= 1) return { ...cut, isCut: true }
  }
}

interface Sizes {
  readonly picture: number
  readonly font: Font
  readonly headingSize: number
}

function sizesOf({ palette, fontScale }: ReportTools, { picture, text }: Shrinking): Sizes {
  const scale = fontScale * text
  return { picture, font: { size: 10 * scale, colour: palette.txt }, headingSize: 8.5 * scale }
}

function contentOf(
  report: ReportTools,
  block: Block,
  width: number,
  sizes: Sizes,
  maxHeight = Number.POSITIVE_INFINITY,
): Piece {
  const images = [block.img, block.ph?.[0]?.img ?? ''].flatMap(source => report.pictures.get(source) ?? [])
  const pictures = images.map((image, i) =>
    picturePiece(report, image, width, sizes, images.length > 1 ? `Pizarra ${i + 1}` : ''),
  )
  const content = { sections: sectionsOf(report, block), materials: materialLines(report, block) }
  if (!pictures.length) return textColumn(report, content, width, sizes, maxHeight)
  const layOut = report.options.img === 'l' ? picturesAbove : picturesBeside
  return layOut(report, pictures, content, width, sizes, maxHeight)
}

interface Texts {
  readonly sections: readonly Section[]
  readonly materials: readonly string[]
}

type Section = readonly [heading: string, text: string]

function sectionsOf({ options: { ex } }: ReportTools, block: Block): Section[] {
  const sections: Section[] = [
    [SETUP, ex.setup ? block.setup : ''],
    ['Descripción del ejercicio', printedDescription(block)],
    [REPETITIONS, ex.vars ? block.vars : ''],
  ]
  return sections.filter(([, text]) => text.trim())
}

function printedDescription({ dmode, text, note = '' }: Block): string {
  if (dmode !== 'steps') return text
  return filledTexts(...stepsOf(text).map((step, i) => `${i + 1}. ${step}`), note.trim()).join('\n')
}

type Picture = Piece & { readonly width: number }

/** By the option `img`: the share of the exercise's width that a picture takes, and its largest height. */
const PICTURE_SIZES = { s: [0.34, 50], m: [0.5, 80], l: [1, 95] } as const

function picturePiece(
  report: ReportTools,
  image: ReportImage,
  room: number,
  sizes: Sizes,
  caption: string,
): Picture {
  const { pen, options, palette, fontScale } = report
  const [share, maxHeight] = PICTURE_SIZES[options.img]
  // Two large pictures share a row.
  const maxWidth = options.img === 'l' && caption ? (room - 3) / 2 : room * share
  const size = fitPicture(image, maxWidth * sizes.picture, maxHeight * sizes.picture)
  return {
    width: size.width,
    height: size.height + (caption ? 4 * fontScale : 0),
    paint(x, y) {
      pen.picture(image, { x, y, ...size })
      pen.box({ x, y, ...size }, { stroke: { colour: '#C8D0C4', width: 0.2 } })
      if (caption)
        pen.text(caption, x, y + size.height + 3.4 * fontScale, {
          size: 8.5 * fontScale,
          bold: true,
          colour: palette.mut,
        })
    },
  }
}

function picturesAbove(
  report: ReportTools,
  pictures: Picture[],
  texts: Texts,
  width: number,
  sizes: Sizes,
  maxHeight: number,
): Piece {
  const picturesHeight = Math.max(...pictures.map(picture => picture.height)) + 3
  const column = textColumn(report, texts, width, sizes, maxHeight - picturesHeight)
  return {
    height: picturesHeight + column.height,
    isCut: column.isCut,
    paint(x, y) {
      for (const [i, picture] of pictures.entries()) picture.paint(i ? x + pictures[0]!.width + 3 : x, y)
      column.paint(x, y + picturesHeight)
    },
  }
}

function picturesBeside(
  report: ReportTools,
  pictures: Picture[],
  texts: Texts,
  width: number,
  sizes: Sizes,
  maxHeight: number,
): Piece {
  const isBoxBelow = pictures.length === 1 && texts.materials.length > 0
  const leftWidth = Math.max(isBoxBelow ? 34 : 0, ...pictures.map(picture => picture.width))
  const left = fittedColumn(mostRows => {
    const look = { ...sizes, mostRows }
    const box = isBoxBelow ? [shifted(materialsBox(report, texts.materials, leftWidth, look), 2, 2.5)] : []
    return stacked([...pictures, ...box])
  }, maxHeight)
  const rest = isBoxBelow ? { ...texts, materials: [] } : texts
  const right = textColumn(report, rest, width - leftWidth - 6, sizes, maxHeight, left.height - 4)
  return {
    height: Math.max(left.height, right.height),
    isCut: left.isCut || right.isCut,
    paint(x, y) {
      left.paint(x, y)
      right.paint(x + leftWidth + 6, y)
    },
  }
}

function textColumn(
  report: ReportTools,
  texts: Texts,
  width: number,
  sizes: Sizes,
  maxHeight: number,
  free = 0,
): Piece {
  return fittedColumn(
    mostRows => textsAndMaterials(report, texts, width, { ...sizes, mostRows }, free),
    maxHeight,
  )
}

interface CutSizes extends Sizes {
  /** The most rows that each text may have. */
  readonly mostRows: number
}

/**
 * The materials go below the texts if that needs no more than `free`, the height that the pictures at the side take anyway.
 * Otherwise they go beside the repetitions, if there are any and the width allows it.
 */
function textsAndMaterials(
  report: ReportTools,
  { sections, materials }: Texts,
  width: number,
  sizes: CutSizes,
  free: number,
): Piece {
  const pieces = sections.map(section => sectionPiece(report, section, width, sizes))
  if (!materials.length) return shifted(stacked(pieces), 3.6)

  const widest = Math.max(...materials.map(line => report.pen.widthOf(line, sizes.font)))
  // In a box narrower than 34, its label would stick out.
  const boxWidth = Math.max(Math.min(widest + 7, 0.42 * width, 70), 34)
  const box = materialsBox(report, materials, boxWidth, sizes)
  const below = shifted(stacked([...pieces, shifted(box, -1.5, 0)]), 3.6)
  const last = sections.at(-1)
  const widthBeside = width - boxWidth - 4
  if (last?.[0] !== REPETITIONS || below.height - 1.5 <= free || widthBeside < 45) return below

  const repetitions = sectionPiece(report, last, widthBeside, sizes)
  const pair: Piece = {
    height: Math.max(repetitions.height, box.height),
    paint(x, y) {
      repetitions.paint(x, y)
      box.paint(x + width - boxWidth, y - 2.6)
    },
  }
  return shifted(stacked([...pieces.slice(0, -1), pair]), 3.6)
}

/** A heading with its text. It is painted from the heading's baseline. */
function sectionPiece(report: ReportTools, [heading, text]: Section, width: number, sizes: CutSizes): Piece {
  const { font, headingSize, mostRows } = sizes
  const lines = cutLines(report.pen.wrap(text.trimEnd(), font, width), mostRows)
  const belowHeading = (4.4 * headingSize) / 8.5
  return {
    height: belowHeading + lines.length * pitchOf(font) + 2.5,
    paint(x, y) {
      sectionHeading(report, heading, x, y, width, headingSize)
      paintLines(report.pen, lines, x, y + belowHeading, font)
    },
  }
}

function stacked(pieces: readonly Piece[]): Piece {
  return {
    height: pieces.reduce((sum, piece) => sum + piece.height, 0),
    paint(x, y) {
      for (const piece of pieces) {
        piece.paint(x, y)
        y += piece.height
      }
    },
  }
}

/** The piece painted `down` lower, taking `extra` more room. */
function shifted(piece: Piece, down: number, extra = down): Piece {
  return { height: piece.height + extra, paint: (x, y) => piece.paint(x, y + down) }
}
