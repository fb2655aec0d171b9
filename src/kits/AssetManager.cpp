/*
 * Serves packaged files from a plain folder through POSIX descriptors. The folder comes from a
 * Java object and is joined with each checked name on opening. An open asset is a heap object with
 * its descriptor and length; reading, seeking and the remaining length all depend on that
 * descriptor's one position. Closing ends both the descriptor and the object.
 */
#include "kits/AssetManager.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "framework/core/JavaText.h"

struct AAsset {
    int file;
    int64_t length;
};

namespace {

// Packaged names never leave the package.
bool isPackagedName(std::string_view name) {
    // The end itself counts as a start, so "a/" has an empty second component and is refused, as
    // is an empty name.
    for (size_t at = 0; at <= name.size();) {
        const size_t end = std::min(name.find('/', at), name.size());
        const std::string_view component = name.substr(at, end - at);
        if (component.empty() || component == "." || component == "..") {
            return false;
        }
        at = end + 1;
    }
    return true;
}

}  // namespace

AAssetManager* AAssetManager_fromJava(JNIEnv* env, jobject assetManager) {
    // All callers share this one object, so a later call replaces the folder behind earlier
    // pointers too.
    static AAssetManager manager;
    const jclass type = env->GetObjectClass(assetManager);
    const jmethodID getFolder = env->GetMethodID(type, "getFolder", "()Ljava/lang/String;");
    env->DeleteLocalRef(type);
    if (!getFolder) {
        // A pending Java exception has to be cleared before further JNI calls.
        env->ExceptionClear();
        return nullptr;
    }
    const auto folder = static_cast<jstring>(env->CallObjectMethod(assetManager, getFolder));
    if (env->ExceptionCheck()) {
        env->ExceptionClear();
        return nullptr;
    }
    manager.folder = fromJavaText(env, folder);
    env->DeleteLocalRef(folder);
    return manager.folder.empty() ? nullptr : &manager;
}

AAsset* AAssetManager_open(AAssetManager* manager, const char* name, int) {
    if (!manager || !isPackagedName(name)) {
        return nullptr;
    }
    const int file = ::open((manager->folder + '/' + name).c_str(), O_RDONLY | O_CLOEXEC);
    struct stat status;
    // A folder can be opened for reading as well, so the type is checked.
    if (file >= 0 && ::fstat(file, &status) == 0 && S_ISREG(status.st_mode)) {
        return new AAsset{file, status.st_size};
    }
    if (file >= 0) {
        ::close(file);
    }
    return nullptr;
}

void AAsset_close(AAsset* asset) {
    ::close(asset->file);
    delete asset;
}

int AAsset_read(AAsset* asset, void* buffer, size_t size) {
    return static_cast<int>(::read(asset->file, buffer, std::min<size_t>(size, INT32_MAX)));
}

int64_t AAsset_seek64(AAsset* asset, int64_t offset, int whence) {
    return ::lseek(asset->file, offset, whence);
}

int64_t AAsset_getLength64(AAsset* asset) {
    return asset->length;
}

int64_t AAsset_getRemainingLength64(AAsset* asset) {
    return asset->length - ::lseek(asset->file, 0, SEEK_CUR);
}

int AAsset_openFileDescriptor64(AAsset* asset, int64_t* start, int64_t* length) {
    *start = 0;
    *length = asset->length;
    // The copy shares its file position with the asset.
    return ::fcntl(asset->file, F_DUPFD_CLOEXEC, 0);
}
