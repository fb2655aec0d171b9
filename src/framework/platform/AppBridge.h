#pragma once

#include <string>

// What every screen may ask of the phone.
extern "C" {
// Whether the screen may go dark while nobody touches it.
void setDeviceSleep(bool mayBeDark);
// Every screen tells the phone false and 999 when it begins. Touches go on arriving.
void setUserInteractionEnabled(bool isEnabled, int tag);

// The links are those of the two mobile platforms; this one opens the second.
void execUpdate(const char* otherLink, const char* link);
void execReview(const char* otherLink, const char* link);
void checkUpdate(bool flag, int code, const char* text);
// Gets the answer of checkUpdate on the main thread; it stays until it is replaced.
void setCallbackForCheckUpdate(void (*callback)(int));

void execUrlScheme(const char* address);
void execOpenApplicationDetailsSettings();

void setStringToClipboard(const char* text);
// False when the clipboard is empty.
bool getStringFromClipboard(std::string& text);
}
