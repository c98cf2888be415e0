/** The hosted services' names for what went wrong, with their numbers on a stream and over HTTP. */
const STATUS = {
  INVALID_ARGUMENT: [3, 400],
  NOT_FOUND: [5, 404],
  PERMISSION_DENIED: [7, 403],
  RESOURCE_EXHAUSTED: [8, 429],
  FAILED_PRECONDITION: [9, 400],
  ABORTED: [10, 409],
  UNIMPLEMENTED: [12, 501],
  INTERNAL: [13, 500],
  UNAVAILABLE: [14, 503],
  UNAUTHENTICATED: [16, 401],
} as const

export type Status = keyof typeof STATUS

export class ServiceError extends Error {
  constructor(
    readonly status: Status,
    message: string = status,
  ) {
    super(message)
  }

  get streamCode(): number {
    return STATUS[this.status][0]
  }

  get httpCode(): number {
    return STATUS[this.status][1]
  }

  get body() {
    return { error: { code: this.httpCode, message: this.message, status: this.status } }
  }

  static from(problem: unknown): ServiceError {
    if (problem instanceof ServiceError) return problem
    console.error(problem)
    return new ServiceError('INTERNAL', String(problem))
  }
}
