// Defines one global int, zero at start, without tests.
int unusedUntilWritten;
