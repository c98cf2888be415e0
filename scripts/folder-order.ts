/**
 * The order of the folders, lowest first: a file imports only from its own folder and from those before it in its
 * app's list, and from `common`. A name that ends in `/**` takes everything below it as one folder.
 */
export const FOLDER_ORDER: Readonly<Record<string, readonly string[]>> = {
  common: ['.'],
  planner: [
    'core/base',
    'core/time',
    'core/cloud',
    'core/trees',
    'core/blocks',
    'core/lists',
    'core/sessions',
    'core/exercises',
    'core/folders',
    'core/profile',
    'core/teams',
    'core/agenda',
    'core',

    'shell/base',
    'shell/typing',
    'shell/pictures',
    'shell/controls',
    'shell/dialogs',
    'shell/dates',
    'shell/card-grid',
    'shell/display',
    'shell/views',
    'shell/settings',
    'shell/frame',

    // The subjects all need each other, so each is cut into what others stand on…
    'club/base',
    'accounts/**',
    'library/filing',
    'report/text',
    'editing/widgets',
    'editing/own-lists',
    'report/pdf',
    'report/review',
    'report/settings',
    'calendar/model',

    // …and its own screens.
    'library/folders',
    'library/drag',
    'library/previews',
    'library/backup',
    'library/cards',
    'library/lists',

    'editing/frames',
    'editing/panels',
    'editing/full-screen',
    'editing/session',
    'editing/exercise',

    'club/controls',
    'club/kits',
    'club/seasons',
    'club/teams',
    'club/page',

    'calendar/actions',
    'calendar/views',

    'app',
    '.',
  ],
  tesel: [
    'model',
    'editor/controls',
    'editor/dialogs',
    'editor/items',
    'editor/canvas',
    'editor/fill',
    'editor/sketch',
    'editor/commands',
    'editor/tools',
    'editor/pointer',
    'editor/overlays',
    'editor/popover',
    'editor',
    'app/**',
  ],
  fisico: ['engine/**', 'app/**'],
}
