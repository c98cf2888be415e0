import type { View } from './context.ts'

/**
 * What "back" does first in a view, such as going from a day to the month that it was opened from. It returns false if there
 * is nowhere to go back to inside the view. Screens put their functions here, as the navigation can't import them: they are
 * loaded only when they are opened.
 */
export const screenBack: { [view in View]?: () => boolean } = {}
