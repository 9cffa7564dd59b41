import { Button, type ButtonProps } from '../../kit/controls/Button.tsx'
import { useManualScreen } from './manual-screen-state.ts'

/** The props of a control that keeps its place and its focus while it cannot be used, and says why on a press. */
export function useWaitingPress(onPress: () => unknown, ownReason?: string) {
  const { wait } = useManualScreen()
  const why = wait.why ?? ownReason
  return {
    'aria-disabled': why === undefined ? undefined : true,
    onClick: () => (why === undefined ? void onPress() : wait.tell(why)),
  }
}

type WaitingButtonProps = Omit<ButtonProps, 'onClick'> & {
  readonly onPress?: () => unknown
  /** Why it cannot be used, beside the screen's own reason. */
  readonly why?: string
}

export function WaitingButton({ onPress = () => {}, why, ...button }: WaitingButtonProps) {
  return <Button {...button} {...useWaitingPress(onPress, why)} />
}
