// Writes what it reads in capitals: the stand-in of eSpeak NG (apps/desktop/testing/stand-ins/engines/kit-files.ts).
#include <ctype.h>
#include <fcntl.h>
#include <io.h>
#include <stdio.h>

int main(void) {
  _setmode(0, _O_BINARY);
  _setmode(1, _O_BINARY);
  for (int byte; (byte = getchar()) != EOF;) putchar(byte < 128 ? toupper(byte) : byte);
  return 0;
}
