/*
 * Cuts and joins paths as plain text, without asking the disk.
 */
#include "framework/core/Path.h"

namespace lussetBase::IO {

std::string Path::getFileName(std::string_view path) {
    // Without a slash rfind() gives npos, and adding 1 wraps to 0: the whole path is the name.
    return std::string(path.substr(path.rfind('/') + 1));
}

std::string Path::getPathName(std::string_view path) {
    const size_t separator = path.find_last_of("/:\\");
    if (separator == std::string_view::npos || path.ends_with('/')) {
        return std::string(path);
    }
    // At least one character stays, so "/a" gives "/".
    return std::string(path.substr(0, std::max<size_t>(separator, 1)));
}

std::string Path::combinePathName(std::string_view first, std::string_view second) {
    if (first.empty()) {
        return std::string(second);
    }
    std::string path(first);
    if (!path.ends_with('/')) {
        path += '/';
    }
    // Leading slashes go, so "a/" and "/b" give "a/b"; a second part of slashes alone adds
    // nothing.
    const size_t start = second.find_first_not_of('/');
    return path.append(second.substr(std::min(start, second.size())));
}

std::string Path::lookupPathNameForGN(std::string_view path) {
    return (path.starts_with('/') ? "file://" : "file:///android_asset/") + std::string(path);
}

}  // namespace lussetBase::IO
