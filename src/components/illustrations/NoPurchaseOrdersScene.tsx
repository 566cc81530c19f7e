/*
 * Composes a still scene of a figure without its boxes beside a cart, both placed by fixed
 * coordinates and painted over the background in source order.
 */
import { EmptyDeliveryCart } from './EmptyDeliveryCart';
import { IllustrationCanvas } from './IllustrationCanvas';
import { AmbientOrb, Floor, SceneShadow } from './parts';
import { SupplierFigure } from './SupplierFigure';
import { type SceneProps, sceneHeight, IllustrationTokens as T } from './tokens';

/** The supplier with nothing to deliver. */
export function NoPurchaseOrdersScene({ width = T.size.md, height = sceneHeight(width) }: SceneProps) {
  // One shadow serves both figure and cart: it spans 172 ± 96, from 76 to 268. The figure's soles
  // come to 124 + 103 = 227, within the shadow's height, so moving either figure or cart means
  // moving the shadow too.
  return (
    <IllustrationCanvas width={width} height={height}>
      <AmbientOrb cx={240} cy={72} r={52} fill={T.accentLight} opacity={0.5} />
      <AmbientOrb cx={72} cy={110} r={48} fill={T.secondaryLight} opacity={1} />
      <Floor y={190} />
      <SceneShadow cx={172} cy={224} rx={96} />
      <SupplierFigure x={138} y={124} withBoxes={false} />
      <EmptyDeliveryCart x={210} y={148} />
    </IllustrationCanvas>
  );
}
