export { SearchField } from '../../editor/search-field.tsx'
