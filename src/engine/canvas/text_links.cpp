/*
 * On a click, asks the neighbouring TextBox for the link under the pointer and raises `followed`
 * unless the id is empty.
 */
#include "engine/canvas/text_links.h"

#include "engine/base/format.h"
#include "engine/canvas/text_box.h"

std::string TextLinks::markup(std::string_view id, std::string_view words) {
    return format("<link=\"{0}\"><color=#4A9EFF><u>{1}</u></color></link>", id, words);
}

void TextLinks::OnPointerClick(const PointerEvent& event) {
    const std::string id = get<TextBox>()->linkAt(event.position);
    if (!id.empty()) followed(id);
}
