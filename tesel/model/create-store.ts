/**
 * The board app's observable stores: a current value, `setState` that merges a part into it, `subscribe`,
 * and the store itself as a hook, by which a screen follows the part that it selects.
 */
export { create as createStore } from 'zustand'
