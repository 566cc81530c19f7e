export { printerControls } from './controls';
export { createPrinters, type PrinterPorts, type Printers, type PrintJob } from './printers';
