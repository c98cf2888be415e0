import { svg } from '../../../common/markup.ts'
import type { ContactSheet } from '../../../scripts/contact-sheet.ts'
import { allMaterials, type CatalogueMaterial } from './materials.ts'

export default {
  title: 'Materiales',
  drawings: allMaterials.map(material => ({ name: material.name, drawing: picture(material) })),
  cell: [96, 96],
  columns: 9,
} satisfies ContactSheet

function picture({ icon }: CatalogueMaterial) {
  const shapes = icon.map(([tag, attributes]) => {
    const written = Object.entries(attributes).map(([name, value]) => svg` ${name}="${value}"`)
    return svg`<${tag}${written}/>`
  })
  return svg`<svg viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="1.9" stroke-linecap="round" stroke-linejoin="round">${shapes}</svg>`
}
