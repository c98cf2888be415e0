import { capitalize } from '../../core/time/dates.ts'
import type { Scene } from './actions.ts'
import type { BoardAction } from './board-action.ts'
import { contractArticles, joinFilled, joinList } from './grammar.ts'
import type { PeopleIndex } from './people.ts'

const sequenceConnectors = ['A continuación', 'Después', 'Luego']
const lastConnector = 'Por último'

/**
 * Describes what happens on the boards, with a sentence for each action. Steps always name who acts, running text only if
 * that changes. `opening` gives a sentence to put before those of a board: what has changed since the board before.
 */
export function actionSentences(
  scenes: readonly Scene[],
  index: PeopleIndex,
  form: 'steps' | 'text',
  opening?: (scene: number) => string | undefined,
): string[] {
  const total = scenes.reduce((sum, scene) => sum + worthTelling(scene).length, 0)
  const sentences: string[] = []
  let toldCount = 0
  let previous: BoardAction | undefined

  for (const [position, scene] of scenes.entries()) {
    const { repeat } = scene
    const change = opening?.(position)
    if (change) {
      sentences.push(change)
      previous = undefined
    }
    for (const [step, action] of worthTelling(scene).entries()) {
      const body = actionSentence(action, index, form === 'steps' || action.subject !== previous?.subject)
      const isLast = toldCount === total - 1 && total >= 3 && !repeat
      const connector = isLast
        ? lastConnector
        : sequenceConnectors[(toldCount - 1) % sequenceConnectors.length]
      const sentence = toldCount === 0 ? capitalize(body) : `${connector}, ${body}`
      sentences.push(contractArticles(`${sentence}.`))
      previous = action
      if (step + 1 === repeat?.period) {
        const others = joinList(repeat.con.map(person => index.men(person)))
        sentences.push(
          contractArticles(`Se repite ${repeat.period > 1 ? 'la secuencia ' : ''}con ${others}.`),
        )
        // Others were named since, so the next sentence names its subject.
        previous = undefined
      }
      toldCount++
    }
  }
  return sentences
}

/** The actions that get a sentence of their own: all but those of a repetition's later cycles. */
function worthTelling({ actions, repeat }: Scene): readonly BoardAction[] {
  return repeat ? actions.toSpliced(repeat.period, repeat.usados - repeat.period) : actions
}

function actionSentence({ subject, words }: BoardAction, index: PeopleIndex, withSubject: boolean): string {
  // Called even if the sentence leaves the subject out: `men` also marks the person as introduced.
  const who = subject && index.men(subject)
  const deed = words.map(word => (typeof word === 'string' ? word : index.men(word)))
  return joinFilled([withSubject && who, ...deed]).replaceAll(' ,', ',')
}
