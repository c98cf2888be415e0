import { useEffect } from 'react'
import './card-drag.css'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { isListView } from '../../shell/views/views.ts'
import { watchCardGestures } from './card-gestures.ts'

/** Lets the cards of the lists be selected and dragged; it renders nothing. */
export function CardDragLayer() {
  const { store, dataPath, view, prof } = useApp()
  const tree = dataPath()
  const isOn = isListView(view) && !isViewer(prof)
  useEffect(() => (isOn ? watchCardGestures({ store, tree, view }) : undefined), [isOn, store, tree, view])
  return null
}
