import './controls.css'
import { type Markup, type MarkupValue, svg } from '../../common/markup.ts'
import { type IconName, icon } from './icons.ts'

/** The page's buttons, switches and choices, as markup. A press runs the command `run`; `more` holds further attributes. */
export function iconButton(
  run: string,
  name: IconName,
  label: string,
  { tip = label, more }: { tip?: string; more?: MarkupValue } = {},
): Markup {
  return svg`<button type="button" class="icon-button" data-do="${run}" title="${tip}"${tip !== label && svg` aria-label="${label}"`}${more}>${icon(name)}</button>`
}

export function button(
  run: string,
  label: MarkupValue,
  { look = '', more }: { look?: 'main' | 'ghost' | ''; more?: MarkupValue } = {},
): Markup {
  return svg`<button type="button" class="button ${look}" data-do="${run}"${more}>${label}</button>`
}

/** A row with a switch, whose state the caller sets with `mark`. */
export function switchRow(run: string, label: string, name?: IconName): Markup {
  return svg`<button type="button" class="switch-row" role="switch" data-do="${run}" aria-checked="false">${name && icon(name)}<span>${label}</span><i></i></button>`
}

/** A button with a picture and its name, for what is chosen by its looks. */
export function tile(attributes: Markup, picture: Markup, name: string, on: boolean): Markup {
  return svg`<button type="button" class="tile"${attributes} aria-pressed="${String(on)}">${picture}<span>${name}</span></button>`
}

/** The heading of a group. A press on it folds or unfolds the group. */
export function foldTitle(run: string, key: string, title: string, isOpen: boolean): Markup {
  return svg`<h3 class="group-title"><button type="button" data-do="${run}" data-key="${key}" aria-expanded="${String(isOpen)}">${title}${icon('chevron-down')}</button></h3>`
}
