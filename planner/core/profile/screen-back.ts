import type { View } from './context.ts'

/**
 * Places to go back to inside a screen, such as the month that a day was opened from: the screen puts its step here
 * under its view. It answers false when it has nowhere to go back to. Screens are loaded only when they are opened,
 * so that the way back can't know them by itself.
 */
export const screenBack: { [view in View]?: () => boolean } = {}
