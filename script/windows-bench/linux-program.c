// Plays a program that there is only for Linux: relay.ts starts the one of the same name there, with the same arguments.
// As chrome.exe it passes on the pipe for DevTools, which is descriptors 3 and 4, or without one the errors that tell
// where DevTools listens; else what the program writes.
#include <winsock2.h>
#include <windows.h>
#include <fcntl.h>
#include <io.h>
#include <stdio.h>
#include <stdlib.h>

static SOCKET relay;

static void sendAll(const char *bytes, int length) {
  for (int sent; length > 0; bytes += sent, length -= sent)
    if ((sent = send(relay, bytes, length, 0)) <= 0) exit(1);
}

static void sendText(const wchar_t *text) {
  static char bytes[131072];
  sendAll(bytes, WideCharToMultiByte(CP_UTF8, 0, text, -1, bytes, sizeof bytes, 0, 0));
}

static DWORD WINAPI passInput(void *unused) {
  static char bytes[65536];
  _setmode(3, _O_BINARY);
  for (int length; (length = _read(3, bytes, sizeof bytes)) > 0;) sendAll(bytes, length);
  shutdown(relay, SD_SEND);
  return 0;
}

static int relayPort(void) {
  int port = 0;
  FILE *file = fopen("C:\\relay-port", "r");
  if (file) fscanf(file, "%d", &port);
  return port;
}

int wmain(int count, wchar_t **arguments) {
  static char bytes[65536];
  static wchar_t text[32768];
  struct sockaddr_in address = {.sin_family = AF_INET, .sin_port = htons(relayPort())};
  WSADATA data;
  WSAStartup(MAKEWORD(2, 2), &data);
  address.sin_addr.s_addr = inet_addr("127.0.0.1");
  relay = socket(AF_INET, SOCK_STREAM, 0);
  if (connect(relay, (struct sockaddr *)&address, sizeof address)) return 1;

  // How many arguments follow, the folder, and this program's own path before them.
  _snwprintf(text, 32768, L"%d", count - 1);
  sendText(text);
  GetCurrentDirectoryW(32768, text);
  sendText(text);
  GetModuleFileNameW(0, text, 32768);
  sendText(text);
  int output = wcsstr(text, L"chrome.exe") ? 2 : 1;
  for (int i = 1; i < count; i++) {
    sendText(arguments[i]);
    if (!wcscmp(arguments[i], L"--remote-debugging-pipe")) output = 4;
  }

  if (output == 4) CreateThread(0, 0, passInput, 0, 0, 0);
  _setmode(output, _O_BINARY);
  for (int length; (length = recv(relay, bytes, sizeof bytes, 0)) > 0;)
    if (_write(output, bytes, length) != length) return 1;
  return 0;
}
