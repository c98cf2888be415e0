import { expect, test } from 'vitest'
import { resolveMarkedText } from './marked-text.ts'
import { mergeTexts } from './merge-texts.ts'

test.each<[string, string, string, string, string, string?]>([
  [
    'what was added stays at the end',
    'L1 tira. P1 bloca.',
    'L1 tira. P1 bloca. Manos firmes, codos juntos',
    'L1 tira. P1 bloca. A continuación, P1 saca.',
    'L1 tira. P1 bloca. A continuación, P1 saca. Manos firmes, codos juntos',
  ],
  [
    'words inside a sentence that changes elsewhere',
    'L1 dispara a P1.',
    'L1 dispara fuerte a P1.',
    'L2 dispara a P1.',
    'L2 dispara fuerte a P1.',
  ],
  [
    'words that both have changed',
    'L1 dispara a P1 desde lejos.',
    'L1 tira a P1 desde lejos.',
    'L1 centra a P1 desde lejos.',
    'L1 tira a P1 desde lejos.',
  ],
  [
    'a sentence that was taken out does not come back',
    'L1 dispara a P1. P1 bloca.',
    'L1 dispara a P1.',
    'L2 dispara a P1. P1 bloca.',
    'L2 dispara a P1.',
  ],
  [
    'a sentence that is no longer true goes, unless it was written in',
    'L1 tira. P1 bloca el balón. Fin.',
    'L1 tira raso. P1 bloca el balón. Fin.',
    'Fin.',
    'L1 tira raso. Fin.',
  ],
  [
    'what the coach says already is not told again',
    'P1 bloca.',
    'L1 dispara fuerte a P1. P1 bloca.',
    'P1 bloca. A continuación, L1 dispara a P1.',
    'L1 dispara fuerte a P1. P1 bloca.',
  ],
  [
    'a text of the coach’s own',
    '',
    'Material:\n- petos\n- aros',
    'L1 tira. P1 bloca.',
    'Material:\n- petos\n- aros\nL1 tira. P1 bloca.',
  ],
  [
    'a sentence of his own to which the boards add',
    '',
    'Juego libre. L1 dispara a P1. Manos firmes',
    'L1 dispara a P1, que bloca. Por último, P1 saca.',
    'Juego libre. L1 dispara a P1, que bloca. Por último, P1 saca. Manos firmes',
  ],
  [
    'a sentence of his own that the boards tell in other words',
    '',
    'L1 tira a P1 con fuerza',
    'L1 dispara a P1. Por último, P1 saca.',
    'L1 tira a P1 con fuerza\nPor último, P1 saca.',
  ],
  [
    'his own order',
    '',
    'El lanzador (L1) en el centro. El portero en la portería.',
    'El portero (P1) en la portería. El lanzador (L1) en el centro del área.',
    'El lanzador (L1) en el centro del área. El portero (P1) en la portería.',
  ],
  [
    'what is left after a discarded proposal is not told again',
    'L1 tira. A continuación, P1 salta a su derecha.',
    'P1 salta a su izquierda. A continuación, P1 salta a su derecha.',
    'P1 salta a su izquierda.',
    'P1 salta a su izquierda.',
  ],
  [
    'nor in place of another sentence',
    'L1 tira a P1. A continuación, L1 tira a P1.',
    'L1 pasa a J1. A continuación, L1 tira a P1.',
    'J1 tira a P1. A continuación, L1 pasa a J1.',
    'J1 tira a P1. A continuación, L1 pasa a J1.',
  ],
  [
    'his order, where one sentence resembles another',
    'L1 pasa raso a J1. A continuación, J1 dispara a P1. Después, P1 hace una caída a su izquierda. Por último, pasa raso a L1.',
    'A continuación, J1 dispara a P1. Por último, pasa raso a L1. Después, P1 hace una caída a su izquierda. L1 pasa raso a J1.',
    'L1 pasa raso a J1. A continuación, J1 dispara a P1. Después, P1 hace una caída a su izquierda. Por último, pasa raso a L1.',
    'A continuación, J1 dispara a P1. Por último, pasa raso a L1. Después, P1 hace una caída a su izquierda. L1 pasa raso a J1.',
  ],
  [
    'his order of what the boards told',
    'P1 en la portería. L1 en el centro del área.',
    'L1 en el centro del área. P1 en la portería.',
    'P1 en la portería. L1 en el centro del área. Un cono en el centro del área.',
    'L1 en el centro del área. P1 en la portería. Un cono en el centro del área.',
  ],
  [
    'no half of a sentence in which both have changed the same',
    'El lanzador dentro del área, en el centro.',
    'El lanzador dentro del área, en el centro, a 11 m.',
    'El lanzador en la frontal del área, a la derecha.',
    'El lanzador dentro del área, en el centro, a 11 m.',
  ],
  [
    'running text that is now in steps',
    'L1 tira. P1 bloca.',
    'L1 tira.\nP1 bloca.\nRespira',
    'L1 tira.\nP1 desvía.',
    'L1 tira.\nP1 desvía.\nRespira',
  ],
])('%s', (_, base, current, proposal, merged) => {
  const steps = proposal.includes('\n')
  const st = mergeTexts(base, current, proposal, steps)
  expect(resolveMarkedText(st, true, steps)).toBe(merged)
  expect(resolveMarkedText(st, false, steps)).toBe(current)
})
