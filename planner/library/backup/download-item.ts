import { counted } from '../../core/base/text.ts'
import { itemsOfKind } from '../../core/folders/folder-store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import type { AppContext } from '../../core/profile/context.ts'
import { saveOrShareFile } from '../../shell/base/save-file.ts'
import { itemFileName } from './backup-file.ts'
import { backUpItems } from './write-backup.ts'

const FAILED = { ok: false, msg: 'No se pudo descargar.' }

/** Saves one exercise, or one session with its linked exercises, as a backup file. `msg` is empty if the coach cancels. */
export async function downloadItemBackup(
  { store, dataPath, prof, datap }: Pick<AppContext, 'store' | 'dataPath' | 'prof' | 'datap'>,
  kind: ListKind,
  id: string,
): Promise<{ ok: boolean; msg: string }> {
  const item = itemsOfKind(kind).find(item => item.id === id)
  if (!item) return FAILED
  const chosen = { tr: new Set<string>(), ex: new Set<string>(), [kind]: new Set([id]) }
  const file = await backUpItems(store, dataPath(), (datap ?? prof)?.name ?? '', chosen).catch(
    () => undefined,
  )
  // An exercise without a body would give an empty file.
  if (!file || (!file.sessions && !file.exercises)) return FAILED

  const name = item.name || (kind === 'ex' ? 'Ejercicio' : 'Entrenamiento')
  const answer = await saveOrShareFile(file.blob, itemFileName(name))
  if (answer === 'fail') return FAILED
  if (answer === 'cancelled') return { ok: true, msg: '' }
  if (kind === 'ex') return { ok: true, msg: 'Ejercicio descargado' }
  return {
    ok: true,
    msg: `Entrenamiento descargado con ${counted(file.exercises, 'ejercicio', 'ejercicios')}`,
  }
}
