#pragma once

#include <jni.h>
#include <sys/types.h>

#include <cstdint>
#include <string>

// The files packaged with the application, under the calls that a phone's system offers for them.
// Here they lie in a folder.
struct AAssetManager {
    std::string folder;
};
struct AAsset;

enum { AASSET_MODE_RANDOM = 1 };

extern "C" {
// Asks the Java object for its folder, with `String getFolder()`. The answer lives as long as the
// process; null when the object has none.
AAssetManager* AAssetManager_fromJava(JNIEnv* env, jobject assetManager);

// Names are relative to the package; null when there is no such file.
AAsset* AAssetManager_open(AAssetManager* manager, const char* name, int mode);
void AAsset_close(AAsset* asset);
int AAsset_read(AAsset* asset, void* buffer, size_t size);
int64_t AAsset_seek64(AAsset* asset, int64_t offset, int whence);
int64_t AAsset_getLength64(AAsset* asset);
int64_t AAsset_getRemainingLength64(AAsset* asset);
// A descriptor of the caller's own with the place of the file in it, or -1.
int AAsset_openFileDescriptor64(AAsset* asset, int64_t* start, int64_t* length);
}
