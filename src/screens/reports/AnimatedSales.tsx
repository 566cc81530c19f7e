/*
 * Draws a rupee amount that runs to each new figure within 700 ms, fast at first and slowing
 * towards the end.
 */
import { type ComponentProps, useEffect, useRef, useState } from 'react';
import { Text } from 'react-native';
import { formatRupees } from '@/utils/money';

const COUNT_MS = 700;

interface Props extends Pick<ComponentProps<typeof Text>, 'style'> {
  /** The amount from which it first counts. */
  from: number;
  sales: number;
}

/** An amount that counts up or down to its new value, without drawing anything else again. */
export function AnimatedSales({ from, sales, style }: Props) {
  const [animatedSales, setAnimatedSales] = useState(from);
  const shown = useRef(from);
  useEffect(() => {
    // Starts from the figure on screen, so a new amount in mid-count doesn't jump back.
    const start = shown.current;
    const show = (figure: number) => {
      shown.current = figure;
      setAnimatedSales(figure);
    };
    // Zero is shown at once, without a count.
    if (sales === 0 || sales === start) {
      show(sales);
      return undefined;
    }
    const beganAt = performance.now();
    const count = () => {
      const p = (performance.now() - beganAt) / COUNT_MS;
      if (p >= 1) return show(sales);
      // From 0 to 1000, half the time gives 1000 * (1 - 2^-5), shown as 968. The curve ends just
      // short of the target, so the line above sets it exactly.
      show(Math.floor(start + (sales - start) * (1 - 2 ** (-10 * p))));
      frame = requestAnimationFrame(count);
    };
    let frame = requestAnimationFrame(count);
    return () => cancelAnimationFrame(frame);
  }, [sales]);
  return (
    <Text accessibilityLabel={formatRupees(sales)} style={style}>
      {formatRupees(animatedSales)}
    </Text>
  );
}
