export { Segments as InventorySegmentedControl } from '@/components/Segments';
