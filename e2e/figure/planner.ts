import { readFileSync } from 'node:fs'
import type { FrameLocator } from '@playwright/test'
import { servePage } from '../bundle.ts'
import { test as base, expect, type Page } from '../harness.ts'

declare const heard: Record<string, unknown>[]
declare function say(message: object, source?: string): void

/** The editor in a frame of a page that speaks to it as the planner does. */
export const test = base.extend<{ planner: Planner }>({
  planner: async ({ page, context }, use) => {
    const body = readFileSync(`${import.meta.dirname}/planner-page.html`, 'utf8')
    await servePage(context, 'planner.html', body)
    await page.goto('planner.html')
    await use(new Planner(page))
  },
})

export class Planner {
  readonly editor: FrameLocator

  constructor(readonly page: Page) {
    this.editor = page.frameLocator('iframe')
  }

  editorButton(name: string | RegExp) {
    return this.editor.getByRole('button', { name, exact: typeof name === 'string' })
  }

  get nameField() {
    return this.editor.getByLabel('Nombre de la lámina')
  }

  say(message: object, source?: string): Promise<void> {
    return this.page.evaluate(([message, source]) => say(message, source), [message, source] as const)
  }

  /** The types of the messages that the editor has sent. */
  sentTypes(): Promise<unknown[]> {
    return this.page.evaluate(() => heard.map(({ type }) => type))
  }

  /** The last message, with each picture replaced by its width and the colour in its corner: orange on the branded card. */
  lastMessage() {
    return this.page.evaluate(async () => {
      const look = async (address: unknown) => {
        const image = new Image()
        image.src = address as string
        await image.decode()
        const pen = new OffscreenCanvas(1, 1).getContext('2d')!
        pen.drawImage(image, -4, -4)
        return [image.naturalWidth, [...pen.getImageData(0, 0, 1, 1).data].join()]
      }
      const message = heard.at(-1)!
      return { ...message, image: await look(message.image), imageCard: await look(message.imageCard) }
    })
  }
}

export { expect }
