import { expect, test } from 'vitest'
import { searchTools, TOOL_CATALOGUE, toolHint, toolInfo } from './tool-catalog.ts'

test('the palette offers 84 tools, each once; "Combinaciones" comes before "Jugadores"', () => {
  const tools = Object.values(TOOL_CATALOGUE).flatMap(groups => groups.flatMap(group => group.items))
  expect(tools).toHaveLength(84)
  expect(new Set(tools).size).toBe(84)
  expect(searchTools('  ')).toEqual(tools)
  expect(TOOL_CATALOGUE.lineas.map(group => group.g)).toEqual([
    'Portero',
    'Balón con el pie',
    'Balón con la mano',
    'Golpeo y rival',
    'Combinaciones',
    'Jugadores',
  ])
})

test.each([
  ['tok:gkw', 'Portero en espera'],
  ['mat:goal', 'Portería 7,32 m'],
  ['line:dim', 'Medida'],
  ['line:ptiro', 'Pase y tiro'],
  ['line:exit', 'Salida'],
  ['grp:duelo', 'Duelo de porteros'],
  ['zone:ellipse', 'Zona elíptica'],
  ['text:text', 'Etiqueta'],
])('%s is called "%s"', (key, name) => {
  expect(toolInfo(key).n).toBe(name)
})

test.each([
  ['tiro', 'line:ptiro line:mtiro line:rtiro cone:shot'],
  ['mano', 'grp:mano line:hroll line:htense line:hthrow line:strike'],
  ['caida', 'mat:paracaidas line:dive'],
  ['PORTERO salida', 'line:exit'],
  ['pared', 'mat:pared line:gkv line:pair line:ptiro line:pvolea line:paereo line:mtiro line:rtiro'],
  ['cono', 'mat:cone cone:shot'],
  ['xyz', ''],
])('searching "%s" finds "%s"', (query, found) => {
  expect(searchTools(query).join(' ')).toBe(found)
})

test.each([
  ['cone:shot', 1, 'Cono de tiro · toca el segundo palo'],
  ['line:pass', 0, 'Dibujando: Pase raso · arrastra en el campo'],
  ['tok:gk', 0, 'Colocando: Portero · toca el campo'],
])('the hint of %s at step %i is "%s"', (key, step, hint) => {
  expect(toolHint(key, step)).toBe(hint)
})
