import { scanFeedbackServiceProvider } from '@/core/sounds'
import { type Container, provider } from '@/core/state'
import { type Snackbar, snackbarsProvider } from '../overlays'

/** Tells people what became of something that they did, so that they also hear and feel it. */
export function showFeedbackSnackBar(container: Container, message: string, { isError = false } = {}): void {
  const feedback = container.get(scanFeedbackServiceProvider)
  if (isError) feedback.playErrorFeedback()
  else feedback.playSuccessFeedback()
  showOutcome(container, message, { isError })
}

/** The message alone, where something else is to be heard. */
export function showOutcome(container: Container, message: string, { isError = false } = {}): void {
  container.get(showInTurnProvider)({
    text: message,
    colour: isError ? 'var(--error)' : 'var(--brand-deep)',
    textColour: 'var(--on-brand)',
  })
}

/** Shows each message when the one on the screen has gone: an outcome must not be missed for the next one. */
const showInTurnProvider = provider((_watch, container) => {
  const waiting: Snackbar[] = []
  const showNext = () => {
    const next = container.get(snackbarsProvider) === null && waiting.shift()
    if (next) container.get(snackbarsProvider.notifier).show(next)
  }
  container.sub(snackbarsProvider, showNext)
  return (snackbar: Snackbar) => {
    waiting.push(snackbar)
    showNext()
  }
})
