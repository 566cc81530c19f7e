export { ChipRow as InventoryChipScroller } from '@/components/ChipRow';
