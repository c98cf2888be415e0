/** The side sheets that open from several places. A button whose sheet is missing is not shown. */
export const screens: {
  openLibrary?: () => void
  openSettings?: () => void
} = {}
