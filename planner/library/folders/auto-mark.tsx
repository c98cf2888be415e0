import './folder-mark.css'
import type { Folder } from '../../core/folders/folder-tree.ts'
import { AUTO_FOLDER_ICONS, AUTO_FOLDER_TITLES } from '../../shell/display/folder-look.ts'
import { Icon } from '../../shell/pictures/icons.tsx'

/** Marks the automatic folder of a team, a season or a mesocycle. */
export function AutoMark({ folder: { auto }, size = 20 }: { folder: Folder; size?: number }) {
  if (!auto) return null
  const title = AUTO_FOLDER_TITLES[auto]
  return (
    <span className="folder-mark" role="img" title={title} aria-label={title}>
      <Icon k={AUTO_FOLDER_ICONS[auto]} z={size} />
    </span>
  )
}
