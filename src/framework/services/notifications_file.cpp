/*
 * Turns the list of reminders into a compact run of bytes and back. The writer appends numbers and
 * texts to one string, and the reader cuts the same pieces off the front of what is left. No field
 * carries a name or a position, so write() and readOne() must name the same fields in the same
 * order and sizes. Any fault in the bytes is thrown up to read(), which logs it and gives an empty
 * list.
 */
#include "framework/services/notifications_file.h"

#include "engine/base/files.h"
#include "framework/services/notification_service.h"

static constexpr const char* FileName = "notifications.bin";
static constexpr std::string_view DataStart = NotificationsFile::TrackingMark;

namespace {

struct Writer {
    std::string bytes;

    void number(std::uint64_t value, int size) {
        // The lowest byte goes first: 300 in 4 bytes is 2C 01 00 00.
        for (int i = 0; i < size; ++i) bytes += char(value >> 8 * i);
    }
    void text(std::string_view text) {
        std::size_t length = text.size();
        // 300 needs two bytes: its low seven bits 2C with the top bit set give AC, and 300 >> 7
        // leaves 2 for the last byte, 02. The conversion to char cuts off the higher bits.
        for (; length >= 0x80; length >>= 7) bytes += char(length | 0x80);
        bytes += char(length);
        bytes += text;
    }
};

struct Reader {
    // Only a view, so the content that it was made from must outlive the reader; text() returns
    // copies.
    std::string_view rest;

    std::string_view take(std::uint64_t size) {
        // Each read passes through here, so a wrong length or count ends in an exception and not
        // in a read past the end.
        if (size > rest.size()) throw std::runtime_error("it ends too early");
        const std::string_view taken = rest.substr(0, size);
        rest.remove_prefix(size);
        return taken;
    }
    std::uint64_t number(int size) {
        std::uint64_t value = 0;
        int shift = 0;
        // The bytes have to be unsigned: a signed AC would be negative and fill all higher bits of
        // the value.
        for (const unsigned char byte : take(size))
            value |= std::uint64_t(byte) << std::exchange(shift, shift + 8);
        return value;
    }
    std::string text() {
        std::uint64_t length = 0;
        for (int shift = 0;; shift += 7) {
            // At most five bytes, with shifts 0, 7, 14, 21 and 28; a sixth is refused. AC 02 gives
            // 44 + (2 << 7) = 300.
            if (shift > 28) throw std::runtime_error("a text has no length");
            const std::uint64_t byte = number(1);
            length |= (byte & 0x7F) << shift;
            if (byte < 0x80) return std::string(take(length));
        }
    }
};

}  // namespace

void NotificationsFile::write(const std::vector<NotificationData>& notifications) {
    Writer out;
    out.number(1, 1);
    out.number(notifications.size(), 4);
    for (const NotificationData& each : notifications) {
        out.number(each.Id.has_value(), 1);
        if (each.Id) out.number(std::uint32_t(*each.Id), 4);
        out.text(each.Title);
        out.text(each.Body);
        out.text("");  // no subtitle,
        out.text("");  // no group,
        out.text(std::string(DataStart) + each.TrackingId);
        out.number(each.BadgeNumber.has_value(), 1);
        if (each.BadgeNumber) out.number(std::uint32_t(*each.BadgeNumber), 4);
        out.number(std::uint64_t(each.DeliveryTime.value_or(DateTime()).ticks()), 8);
    }
    Files::write(FileName, out.bytes);
}

static NotificationData readOne(Reader& in, std::uint64_t version) {
    NotificationData one;
    if (in.number(1)) one.Id = std::int32_t(in.number(4));
    one.Title = in.text();
    one.Body = in.text();
    // Subtitle and group aren't used, but must be read to reach the field behind them.
    in.text();
    in.text();
    // Version 0 has no such field, so reading one would swallow the bytes of the badge and the
    // time.
    const std::string data = version > 0 ? in.text() : "";
    // Data without the mark is kept whole as the tracking id.
    one.TrackingId = data.starts_with(DataStart) ? data.substr(DataStart.size()) : data;
    if (in.number(1)) one.BadgeNumber = std::int32_t(in.number(4));
    const auto ticks = std::int64_t(in.number(8));
    // Checked before a DateTime is made of it, as damaged bytes can give any number.
    if (ticks < 0 || ticks > DateTime(9999, 12, 31).ticks()) throw std::runtime_error("a time is none");
    one.DeliveryTime = DateTime(ticks, DateKind::Local);
    return one;
}

std::vector<NotificationData> NotificationsFile::read() {
    const std::optional<std::string> content = Files::read(FileName);
    std::vector<NotificationData> result;
    if (!content) return result;
    try {
        Reader in{*content};
        const std::uint64_t version = in.number(1);
        for (std::uint64_t count = in.number(4); count > 0; --count) result.push_back(readOne(in, version));
    } catch (const std::exception& fault) {
        logWarning("Notifications", std::string(FileName) + " is damaged: " + fault.what());
        // The reminders read before the fault go too, so the caller gets the whole list or none of
        // it.
        result.clear();
    }
    return result;
}
