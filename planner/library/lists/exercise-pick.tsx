import { type ReactNode, useLayoutEffect, useMemo, useRef, useState } from 'react'
import '../../calendar/model/pick-banner.css'
import './exercise-pick.css'
import { newExerciseId } from '../../core/base/ids.ts'
import type { Block } from '../../core/blocks/block.ts'
import { type BlockType, blockTypeLabels, blockTypes } from '../../core/blocks/catalogues.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { loadExerciseBody, saveBlockAsExercise } from '../../core/exercises/exercise-library.ts'
import {
  getExerciseStore,
  patchExerciseStore,
  useExerciseStore,
} from '../../core/exercises/exercise-store.ts'
import { getFolderStore, patchFolderStore } from '../../core/folders/folder-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { Button } from '../../shell/controls/button.tsx'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { partBarClass } from '../../shell/display/part-bar.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import type { CardPick } from '../cards/card-list.ts'
import { PartSwatch } from '../folders/group-header.tsx'

/** Stands above the library while an exercise is chosen for the session in the editor. */
export function ExercisePickBanner() {
  const part = useExerciseStore(state => state.xas)
  // The coach starts choosing outside all folders. Afterwards the search is cleared, and the folder from which the session
  // was opened is set again, so that leaving the editor leads back to it.
  useLayoutEffect(() => {
    const { fo } = getFolderStore()
    patchFolderStore({ fo: undefined })
    return () => {
      patchFolderStore({ fo })
      patchExerciseStore({ xq: '' })
    }
  }, [])
  const cancel = () => {
    patchExerciseStore({ xpick: undefined })
    window.scrollTo({ top: 0 })
  }
  return (
    <div className="pick-banner exercise-pick" role="status">
      <p>
        <b>Elige el ejercicio</b>
        Para añadirlo a la sesión. Toca «Elegir» en el que quieras; puedes entrar en las carpetas.
      </p>
      <RadioGroup clase="exercise-pick-parts" etiqueta="Añadir como">
        <span>Añadir como:</span>
        <RadioButton clase="chip" on={!part} onClick={() => patchExerciseStore({ xas: '' })}>
          Según su tipo
        </RadioButton>
        {blockTypes.map(type => (
          <RadioButton
            key={type}
            clase={`chip ${partBarClass[type]}`}
            on={part === type}
            onClick={() => patchExerciseStore({ xas: type })}
          >
            <PartSwatch />
            {blockTypeLabels[type]}
          </RadioButton>
        ))}
      </RadioGroup>
      <Button onClick={cancel}>
        <Icon k="x" z={18} />
        Cancelar
      </Button>
    </div>
  )
}

/** "link" adds an exercise as it is, "only" a copy for another `part`, and "lib" puts this copy into the library, too. */
type Addition = { readonly how: 'link' } | { readonly how: 'only' | 'lib'; readonly part: BlockType }

/**
 * A question about the exercise `id`. Without `part`: is it to be added, though the session has it already? With `part`: how
 * is it to be added to that part, though it belongs to another one?
 */
interface Question {
  readonly id: string
  readonly part?: BlockType
}

/** Answers the session editor's request for an exercise. Returns what the cards need for that, and the open question. */
export function useExercisePick(favOnly: boolean): { pick: CardPick | undefined; question: ReactNode } {
  const { store, dataPath } = useApp()
  const request = useExerciseStore(state => (favOnly ? undefined : state.xpick))
  const [asked, setAsked] = useState<Question>()
  const [busy, setBusy] = useState(false)
  const isAdding = useRef(false)

  async function add(id: string, addition: Addition) {
    if (isAdding.current) return
    isAdding.current = true
    setBusy(true)
    setAsked(undefined)
    try {
      const block = await pickedBlock(store, dataPath(), id, addition)
      // The coach may have cancelled the choice meanwhile.
      if (getExerciseStore().xpick !== request) return
      request?.onPick([block])
      patchExerciseStore({ xpick: undefined })
    } catch {
      patchExerciseStore({ xmsg: 'No se pudo añadir.' })
    } finally {
      isAdding.current = false
      setBusy(false)
    }
  }

  function addByPart(id: string) {
    const { xas, exs } = getExerciseStore()
    if (xas && exs.find(exercise => exercise.id === id)?.type !== xas) setAsked({ id, part: xas })
    else void add(id, { how: 'link' })
  }

  const latest = useLatest(addByPart)
  const pick = useMemo((): CardPick | undefined => {
    if (!request) return undefined
    const has: CardPick['has'] = ({ id }) => request.have.includes(id)
    return {
      has,
      busy,
      choose: item => busy || (has(item) ? setAsked({ id: item.id }) : latest.current(item.id)),
    }
  }, [request, busy, latest])

  const question = asked && (
    <PickQuestion
      part={asked.part}
      onAgain={() => addByPart(asked.id)}
      onAdd={addition => add(asked.id, addition)}
      onClose={() => setAsked(undefined)}
    />
  )
  return { pick, question }
}

async function pickedBlock(store: CloudStore, tree: string, id: string, addition: Addition): Promise<Block> {
  const { xid, ...body } = await loadExerciseBody(store, tree, id)
  if (addition.how === 'link') return { ...body, xid: id }
  const block = { ...body, type: addition.part }
  // Blocks without a link are added to the library when the session is saved. To prevent that, "only" links to an exercise
  // that doesn't exist, as if it had been deleted.
  const newLink = addition.how === 'only' ? newExerciseId() : saveBlockAsExercise(store, tree, block)
  return { ...block, xid: await newLink }
}

interface PickQuestionProps {
  part: BlockType | undefined
  onAgain: () => void
  onAdd: (addition: Addition) => void
  onClose: () => void
}

function PickQuestion({ part, onAgain, onAdd, onClose }: PickQuestionProps) {
  const cancel = { segunda: <Button onClick={onClose}>Cancelar</Button>, onClose }
  if (!part)
    return (
      <ConfirmDialog
        titulo="Este ejercicio ya está en la sesión"
        texto="¿Quieres añadir otra copia?"
        botones={
          <Button tipo="acento" onClick={onAgain}>
            Sí, añadir otra
          </Button>
        }
        {...cancel}
      />
    )

  const label = blockTypeLabels[part]
  return (
    <ConfirmDialog
      titulo="¿Solo en este entrenamiento?"
      texto={`Este ejercicio es de otro tipo. El original no cambia. ¿Lo usas solo en este entrenamiento, o lo guardas también como ejercicio de ${label}?`}
      botones={
        <>
          <Button tipo="acento" onClick={() => onAdd({ how: 'only', part })}>
            Solo en este entrenamiento
          </Button>
          <Button tipo="contorno" onClick={() => onAdd({ how: 'lib', part })}>
            Guardar también como {label}
          </Button>
        </>
      }
      {...cancel}
    />
  )
}
