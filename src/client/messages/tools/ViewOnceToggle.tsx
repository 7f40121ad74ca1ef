/*
 * A round "1" button that switches view-once on and off and announces the change. The parent owns
 * the state; this component only reports the wanted value.
 */
import { cx } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';

interface ViewOnceToggleProps {
  label?: string;
  isOn: boolean;
  onChange(isOn: boolean): void;
  onNotice: string;
  offNotice?: string;
}

export function ViewOnceToggle(props: ViewOnceToggleProps) {
  const { label = 'Toggle View Once (1)', isOn, onChange, onNotice, offNotice = 'Standard media mode' } = props;
  const toggle = () => {
    onChange(!isOn);
    // `isOn` is still the value from before the press, so true here means that view-once has just
    // been switched off.
    notify(isOn ? offNotice : onNotice, 'gold', { subject: 'view once' });
  };
  return (
    <button
      type="button"
      title={label}
      aria-label={label}
      aria-pressed={isOn}
      onClick={toggle}
      className="grid size-11 shrink-0 place-items-center rounded-full"
    >
      <span
        className={cx(
          'grid size-7 place-items-center rounded-full text-sm font-extrabold',
          isOn ? 'accent' : 'border-[1.5px] border-dashed border-muted text-soft',
        )}
      >
        1
      </span>
    </button>
  );
}
