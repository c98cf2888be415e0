import './spinner.css'

/** Turns while something takes its time; a text beside it says what. */
export function Spinner() {
  return <span className="spinner" />
}
