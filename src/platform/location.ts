import { Listeners } from './listeners'

export interface DevicePosition {
  readonly latitude: number
  readonly longitude: number
  /** Radius in metres. */
  readonly accuracy: number
  readonly isMocked: boolean
}

export interface Location {
  /** Rejects with a `LocationError` when the time passes or the device cannot tell. */
  read(options: { timeoutMs: number }): Promise<DevicePosition>
  watch(moved: (position: DevicePosition) => void, failed: (reason: Error) => void, signal: AbortSignal): void
}

export class LocationError extends Error {
  constructor(readonly reason: 'denied' | 'unavailable' | 'timeout') {
    super(`The position could not be read: ${reason}.`)
  }
}

export function browserLocation(): Location {
  const precisely = { enableHighAccuracy: true, maximumAge: 0 }
  return {
    read: ({ timeoutMs }) =>
      new Promise((resolve, reject) => {
        navigator.geolocation.getCurrentPosition(
          position => resolve(readPosition(position)),
          error => reject(readError(error)),
          { ...precisely, timeout: timeoutMs },
        )
      }),
    watch(moved, failed, signal) {
      if (signal.aborted) return
      const id = navigator.geolocation.watchPosition(
        position => moved(readPosition(position)),
        error => failed(readError(error)),
        precisely,
      )
      signal.addEventListener('abort', () => navigator.geolocation.clearWatch(id), { once: true })
    },
  }
}

function readPosition({ coords }: GeolocationPosition): DevicePosition {
  const { latitude, longitude, accuracy } = coords
  // No receiver is exact to the millimetre: a perfect position was made up.
  return { latitude, longitude, accuracy, isMocked: !(accuracy > 0) }
}

function readError({ code }: GeolocationPositionError): LocationError {
  return new LocationError(code === 1 ? 'denied' : code === 3 ? 'timeout' : 'unavailable')
}

/** `moveTo` places the device, `fail` takes its position away. */
export function scriptedLocation(initial?: Partial<DevicePosition>) {
  const moves = new Listeners<[position: DevicePosition]>()
  const failures = new Listeners<[reason: Error]>()
  const placed = (place: Partial<DevicePosition>): DevicePosition => ({
    latitude: 0,
    longitude: 0,
    accuracy: 5,
    isMocked: false,
    ...place,
  })
  let position = initial ? placed(initial) : null
  let failure = new LocationError('timeout')
  return {
    moveTo(place: Partial<DevicePosition>) {
      position = placed(place)
      moves.tell(position)
    },
    fail(reason: LocationError['reason']) {
      position = null
      failure = new LocationError(reason)
      failures.tell(failure)
    },
    async read(_options: { timeoutMs: number }) {
      if (!position) throw failure
      return position
    },
    watch(moved: (position: DevicePosition) => void, failed: (reason: Error) => void, signal: AbortSignal) {
      moves.add(moved, signal)
      failures.add(failed, signal)
      if (position) moved(position)
    },
  }
}
