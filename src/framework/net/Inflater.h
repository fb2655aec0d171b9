#pragma once

#include <zlib.h>

#include <functional>
#include <string>
#include <string_view>

namespace lussetBase::Net {

// Unpacks gzip or deflate data piece by piece, in all forms that servers send: gzip in several
// members, deflate with and without the head that belongs to it.
class Inflater {
public:
    Inflater() = default;
    ~Inflater();
    Inflater(const Inflater&) = delete;
    Inflater& operator=(const Inflater&) = delete;

    using Sink = std::function<bool(std::string_view)>;
    // False when the data is broken or the sink refuses a piece.
    bool add(std::string_view packed, const Sink& sink);
    // Whether nothing is missing at the end.
    bool isWhole() const { return m_state == Z_STREAM_END || (!m_isBegun && m_head.empty()); }

private:
    void begin();

    std::string m_head;  // until it tells the form
    bool m_isBegun = false;
    bool m_isGzip = false;
    z_stream m_stream{};
    int m_state = Z_OK;
};

}  // namespace lussetBase::Net
