/*
 * Imitates a map with a striped pane that turns pointer positions into coordinates and back. The
 * centre is its own state, set from `initial` once and later through the ref, while the marker
 * belongs to the parent. `pointAt` and `percent` are inverses and must change together.
 */
import { type PointerEvent, useEffect, useImperativeHandle, useState } from 'react';
import { Colors } from '@/theme';
import type { GeoPoint, MapPaneProps } from './types';

const SPAN = 0.01;

/** A plain pane in place of a map: left to right and bottom to top are `SPAN` degrees each. */
export function MapPane({ initial, marker, onReady, onTap, onDrag, ref }: MapPaneProps) {
  const [center, setCenter] = useState(initial);
  // The state setter stays the same for the pane's lifetime, so the handle needs no dependencies.
  useImperativeHandle(ref, () => ({ moveTo: setCenter }), []);
  useEffect(() => onReady?.(), [onReady]);

  // In a pane 400 wide and 200 high, a release at x 300, y 50 gives +0.0025 degrees both in
  // longitude (0.75 - 0.5) and latitude (0.5 - 0.25).
  const pointAt = (event: PointerEvent): GeoPoint => {
    // The event may come from the marker, so the pane around it is measured, not the element
    // itself.
    const pane = (event.currentTarget as HTMLElement).closest('[data-map]')!.getBoundingClientRect();
    return {
      latitude: center.latitude + SPAN * (0.5 - (event.clientY - pane.top) / pane.height),
      longitude: center.longitude + SPAN * ((event.clientX - pane.left) / pane.width - 0.5),
    };
  };
  // 0.0025 degrees from the centre lead to 75%.
  const percent = (degrees: number) => `${50 + (100 * degrees) / SPAN}%`;

  return (
    <div
      data-map
      role="application"
      aria-label="Map"
      onPointerUp={(event) => onTap?.(pointAt(event))}
      style={{
        flex: 1,
        position: 'relative',
        overflow: 'hidden',
        background: `repeating-linear-gradient(0deg, ${Colors.border} 0 1px, transparent 1px 40px),
          repeating-linear-gradient(90deg, ${Colors.border} 0 1px, ${Colors.surfaceMuted} 1px 40px)`,
      }}
    >
      {marker ? (
        <div
          role="img"
          aria-label="Marker"
          onPointerDown={(event) => event.currentTarget.setPointerCapture(event.pointerId)}
          onPointerUp={(event) => {
            // Otherwise the pane would take the end of a drag for a tap too.
            event.stopPropagation();
            onDrag?.(pointAt(event));
          }}
          style={{
            position: 'absolute',
            left: percent(marker.longitude - center.longitude),
            top: percent(center.latitude - marker.latitude),
            width: 28,
            height: 28,
            transform: 'translate(-50%, -100%) rotate(45deg)',
            borderRadius: '50% 50% 0 50%',
            background: Colors.error,
            touchAction: 'none',
            cursor: 'grab',
          }}
        />
      ) : null}
    </div>
  );
}
