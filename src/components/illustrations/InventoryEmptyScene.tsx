/*
 * Composes the picture for an empty inventory: two bare shelves and a supplier without boxes
 * between them. The order of the elements is the order of painting, so the figure stands in front
 * of the shelves.
 */
import { G, Rect } from 'react-native-svg';
import { IllustrationCanvas } from './IllustrationCanvas';
import { AmbientOrb, Floor, SceneShadow, StorageShelf } from './parts';
import { SupplierFigure } from './SupplierFigure';
import { type SceneProps, sceneHeight, IllustrationTokens as T } from './tokens';

export function InventoryEmptyScene({ width = T.size.md, height = sceneHeight(width) }: SceneProps) {
  // Both shelves end at the floor's y: 100 + 88 and 110 + 78 are 188. Change `y` and `h` together,
  // or a shelf floats.
  return (
    <IllustrationCanvas width={width} height={height}>
      <AmbientOrb cx={248} cy={66} r={50} fill={T.secondaryLight} opacity={1} />
      <Floor y={188} />
      <SceneShadow cx={160} cy={218} rx={120} ry={13} opacity={0.12} />
      <StorageShelf x={44} y={100} w={100} h={88} empty />
      <StorageShelf x={176} y={110} w={100} h={78} empty />
      <G opacity={0.55} fill={T.outlineSoft}>
        <Rect x={60} y={142} width={40} height={8} rx={4} />
        <Rect x={222} y={148} width={36} height={8} rx={4} />
      </G>
      <SupplierFigure x={158} y={128} scale={0.92} withBoxes={false} />
    </IllustrationCanvas>
  );
}
