import type { ReviewState } from './review-state.ts'

/** The last review of each exercise, unless it was discarded. `firma` tells whether the exercise is still the same. */
export const reviewCache = new Map<string, { readonly firma: string; readonly s: ReviewState }>()

/** Called when an editor closes. */
export function clearReviewCache(): void {
  reviewCache.clear()
}
