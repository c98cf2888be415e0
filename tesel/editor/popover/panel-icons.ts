import { svg } from '../../../common/markup.ts'
import { outlineIcon } from '../../../common/outline-icon.ts'

/** Letters with a dot on each side. */
export const labelSideIcon = outlineIcon(
  svg`<path d="M5 15.6 7.8 8.4l2.8 7.2M6 13.4h3.6"/><circle cx="15.4" cy="13.4" r="2.3"/><path d="M17.7 11.1v4.6M12 2.5v.01M12 21.5v.01M1.5 12v.01M22.5 12v.01"/>`,
  1.7,
)

/** A dashed circle with a 1. */
export const addStepIcon = outlineIcon(
  svg`<circle cx="12" cy="12" r="9.5" stroke-dasharray="3.6 2.4"/><path d="m10 9.6 2.4-1.7v8.2"/>`,
  1.9,
)

/** A dashed circle, the old position, connected with a filled one, the new position. */
export const newPositionIcon = outlineIcon(
  svg`<circle cx="5.5" cy="12" r="3.6" stroke-dasharray="2.4 1.9"/><path d="M9.6 12h4.6"/><circle cx="18.2" cy="12" r="3.8" fill="currentColor" fill-opacity=".35"/>`,
  1.8,
)
