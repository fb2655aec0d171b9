#pragma once

#include <zlib.h>

#include <functional>
#include <string_view>

namespace lussetBase::Net {

// Unpacks gzip or deflate data piece by piece.
class Inflater {
public:
    Inflater();
    ~Inflater();
    Inflater(const Inflater&) = delete;
    Inflater& operator=(const Inflater&) = delete;

    using Sink = std::function<bool(std::string_view)>;
    // False when the data is broken or the sink refuses a piece.
    bool add(std::string_view packed, const Sink& sink);
    // Whether nothing is missing at the end.
    bool isWhole() const { return m_state == Z_STREAM_END || m_stream.total_in == 0; }

private:
    z_stream m_stream{};
    int m_state = Z_OK;
};

}  // namespace lussetBase::Net
