#pragma once

// Reads the archives of the serialization library, which believes every length: a damaged one asked for more and more memory
// until the machine had none. Here no text and no list is longer than what is left of the archive. Any thread.

#include <sstream>
#include <string>

#include <boost/archive/archive_exception.hpp>
#include <boost/archive/binary_iarchive_impl.hpp>
#include <boost/archive/impl/archive_serializer_map.ipp>
#include <boost/archive/impl/basic_binary_iarchive.ipp>
#include <boost/archive/impl/basic_binary_iprimitive.ipp>

namespace sys {

class ArchiveReader final : public boost::archive::binary_iarchive_impl<ArchiveReader, char, std::char_traits<char>>
{
    using Base = boost::archive::binary_iarchive_impl<ArchiveReader, char, std::char_traits<char>>;
    using Count = boost::serialization::collection_size_type;

public:
    explicit ArchiveReader (std::istringstream& stream) : Base (stream, 0), bytes (*stream.rdbuf())     { init (0); }

    template <class T> void load_override (T& value)    { Base::load_override (value); }
    void load_override (Count& count)                   { Base::load_override (count); check (count); }

    template <class T> void load (T& value)             { Base::load (value); }
    void load (std::string& text)
    {
        std::size_t length = 0;
        load (length);
        check (length);
        text.resize (length);
        load_binary (text.data(), length);
    }

private:
    void check (std::size_t length) const
    {
        if (length > std::size_t (bytes.in_avail()))
            throw boost::archive::archive_exception (boost::archive::archive_exception::input_stream_error);
    }

    std::stringbuf& bytes;
};

}
