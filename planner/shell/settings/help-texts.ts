import { DAYS_IN_TRASH } from '../../core/lists/trash.ts'

/** The texts of the help. Words between « and » are the app's buttons and headings: if you rename one, rename it here. */

export const GUIDE: readonly (readonly [task: string, steps: readonly string[]])[] = [
  [
    'Crear un entrenamiento y añadir sus ejercicios',
    [
      'En «Entrenamientos», pulsa «Nuevo Entrenamiento».',
      'En «Añadir bloque», elige la parte de la sesión, por ejemplo «Calentamiento».',
      'Escribe el ejercicio, pon sus minutos y pulsa «Guardar».',
    ],
  ],
  [
    'Añadir material a un ejercicio',
    [
      'Dentro del ejercicio, pulsa «Añadir material».',
      'Toca un material para sumar una unidad; con el − quitas una.',
      '¿No está el tuyo? En «Tus materiales», pulsa «Añadir otro» y ponle nombre.',
    ],
  ],
  [
    'Guardar ejercicios y usarlos en otra sesión',
    [
      'Los ejercicios de cada entrenamiento que guardas quedan también en «Ejercicios». Ahí puedes crear otros con «Nuevo Ejercicio».',
      'Para usarlos en una sesión, en «Añadir bloque» pulsa «Desde mis ejercicios».',
    ],
  ],
  [
    'Sacar un entrenamiento en PDF',
    [
      'En la tarjeta del entrenamiento, pulsa el ojo, «Vista previa».',
      'Pulsa «PDF» para ver el informe tal como saldrá.',
      'Pulsa «Descargar PDF» y ponle nombre al archivo.',
    ],
  ],
  [
    'Hacer una copia de seguridad y recuperarla',
    [
      'En «Configuración», entra en «Copia de seguridad» y pulsa «Exportar».',
      'Elige lo que quieres guardar, pulsa «Exportar» y después «Descargar». Guarda el archivo en un lugar seguro.',
      'Para recuperarla, pulsa «Elegir archivo…» en la misma página y después «Importar».',
    ],
  ],
]

export const QUESTIONS: readonly (readonly [question: string, answer: string])[] = [
  [
    '¿Puedo entrar con la huella?',
    'Sí, en la app de Android. Actívala en «Configuración», «Mi perfil», «Desbloqueo con huella»; el PIN sigue funcionando siempre.',
  ],
  [
    'He olvidado mi PIN, ¿qué hago?',
    'Pídele al administrador que te ponga uno nuevo en «Gestión de Usuarios y Permisos».',
  ],
  [
    'He eliminado un entrenamiento sin querer, ¿lo puedo recuperar?',
    `Sí, durante ${DAYS_IN_TRASH} días. Está en «Configuración», «Papelera»: pulsa «Restaurar». No vuelve a sus días del calendario: añádelo tú otra vez.`,
  ],
  [
    '¿Por qué no puedo editar nada?',
    'Tu perfil es de invitado y solo puede leer. El administrador puede cambiarle el rol.',
  ],
  [
    '¿Se guarda todo solo?',
    'Mientras escribes un entrenamiento o un ejercicio, se guarda solo por si la app se cierra. Pulsa «Guardar» al terminar, y haz una copia de seguridad de vez en cuando.',
  ],
]
