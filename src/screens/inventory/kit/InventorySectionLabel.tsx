/*
 * Passes a label on as the text of the shared section title.
 */
import { SectionTitle } from '@/components/SectionTitle';

export const InventorySectionLabel = ({ label }: { label: string }) => <SectionTitle>{label}</SectionTitle>;
