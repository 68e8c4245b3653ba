import { scanFeedbackServiceProvider } from '@/core/sounds'
import { type Container, provider } from '@/core/state'
import { type Snackbar, snackbarsProvider } from '../overlays'

interface Outcome extends Pick<Snackbar, 'about'> {
  readonly isError?: boolean
}

/** Shows the outcome of what somebody did, with a sound and a vibration. */
export function showFeedbackSnackBar(container: Container, message: string, outcome: Outcome = {}): void {
  const feedback = container.get(scanFeedbackServiceProvider)
  if (outcome.isError) feedback.playErrorFeedback()
  else feedback.playSuccessFeedback()
  showOutcome(container, message, outcome)
}

const REFUSAL = 'refusal'

/**
 * Says why a press has changed nothing, as when an entry is missing. Any later message replaces it: whoever has
 * completed the form must not read that it is incomplete.
 */
export function showRefusal(container: Container, reason: string): void {
  showFeedbackSnackBar(container, reason, { isError: true, about: REFUSAL })
}

/** Shows only the message, for callers that play a sound of their own. */
export function showOutcome(container: Container, message: string, { isError, about }: Outcome = {}): void {
  dropOutcome(container, REFUSAL)
  if (about !== undefined) dropOutcome(container, about)
  container.get(inTurnProvider).show({
    text: message,
    colour: isError ? 'var(--error)' : 'var(--brand-deep)',
    textColour: 'var(--on-brand)',
    about,
  })
}

/** Removes the message about an earlier attempt once it is no longer true. */
export function dropOutcome(container: Container, about: string): void {
  container.get(inTurnProvider).drop(about)
}

/** Shows messages one after the other, so that a new outcome never hides the one before. */
const inTurnProvider = provider((_watch, container) => {
  let waiting: Snackbar[] = []
  const showNext = () => {
    const next = container.get(snackbarsProvider) === null && waiting.shift()
    if (next) container.get(snackbarsProvider.notifier).show(next)
  }
  container.sub(snackbarsProvider, showNext)
  return {
    show: (snackbar: Snackbar) => {
      waiting.push(snackbar)
      showNext()
    },
    drop: (about: string) => {
      waiting = waiting.filter(each => each.about !== about)
      if (container.get(snackbarsProvider)?.about === about) container.get(snackbarsProvider.notifier).hide()
    },
  }
})
