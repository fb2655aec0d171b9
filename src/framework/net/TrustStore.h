#pragma once

#include <memory>
#include <string>

namespace lussetBase::Net {

// The certificates of a PEM file, which the storage finds, or of all files in a folder, whatever
// they are called: phones name theirs in ways that the TLS library doesn't look for. Read once.
// Null when there are none. From any thread.
std::shared_ptr<const std::string> readCertificates(const std::string& place);

}  // namespace lussetBase::Net
