import { type ComponentProps, type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { cx } from '../helpers/cx.ts';

interface TextAreaProps extends Omit<ComponentProps<'textarea'>, 'ref' | 'value'> {
  value: string;
  ref?: Ref<HTMLTextAreaElement>;
}

/** A bare text area that grows with its text. Limit it with `max-h-*`. */
export function TextArea({ ref, className, ...rest }: TextAreaProps) {
  const area = useRef<HTMLTextAreaElement>(null);
  useImperativeHandle(ref, () => area.current as HTMLTextAreaElement, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the height depends on the text
  useLayoutEffect(() => {
    const element = area.current;
    if (!element || CSS.supports('field-sizing', 'content')) return;
    element.style.height = 'auto';
    // Zero while the element is hidden.
    if (element.scrollHeight > 0) element.style.height = `${element.scrollHeight}px`;
  }, [rest.value]);
  return <textarea dir="auto" rows={1} {...rest} ref={area} className={cx('field-sizing-content resize-none', className)} />;
}
