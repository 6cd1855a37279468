// Three passes: make all objects and behaviours, fill in what is written, bind the references that aren't.

#include "engine/scene/template_builder.h"

#include <charconv>
#include <deque>

#include "engine/core/asset_library.h"
#include "engine/scene/content_reader.h"
#include "engine/scene/plain_layout.h"

// Builds a template's object tree from its Json. place() opens a Source for each file that takes
// part, and describe() walks its words: objects and behaviours are made at once, while field
// values pile up in values_, since a reference may name an object that a later word makes. Once
// the tree stands, giveRects() adds missing rectangles, fill() reads the noted values in order, so
// that a later one wins, and bindAll() links by name the references that fill() did not enter in
// written_. Mistakes in the content are reported through the Source and the build goes on.
static const char* layerNames = "";

// Only the pointer is kept, so the text must last as long as templates are built. A later
// LayerNames replaces the names for the builds after it.
LayerNames::LayerNames(const char* names) { layerNames = names; }

namespace {

// --- rectangles ---

// What "rect" says. An edge or corner of the rectangle stands at the same one of the parent's.
struct Placing {
    // `share` is the fraction of the parent that is covered and `size` what is added to it, so the
    // defaults are a 100 by 100 rectangle in the middle.
    Vector2 where{0.5f, 0.5f}, pivot{0.5f, 0.5f}, share, size{100, 100}, offset;

    // False when a part can't be understood.
    bool read(std::string_view text) {
        // Parts are taken from left to right and overwrite only their own members. One Placing is
        // kept per object in placings_, so a second "rect" that says "10,0" moves the rectangle
        // and keeps the first one's anchor and size.
        while (!text.empty()) {
            const std::size_t end = std::min(text.find(' '), text.size());
            if (end > 0 && !readPart(text.substr(0, end))) return false;
            text.remove_prefix(std::min(end + 1, text.size()));
        }
        return true;
    }

    void apply(UiRect& rect) const {
        const Vector2 first = where * (Vector2{1, 1} - share);
        rect.anchorMin(first);
        rect.anchorMax(first + share);
        rect.pivot(pivot);
        rect.sizeDelta(size);
        // The position is that of the pivot, not of the edge, so the difference is added. For
        // "top-left 100x40" with the pivot in the middle, (0.5 - 0, 0.5 - 1) * (100, 40) gives
        // (50, -20), which brings the upper left corners together.
        rect.anchoredPosition(offset + (pivot - where) * size);
    }

private:
    bool readPart(std::string_view part) {
        if (part == "fill") {
            share = {1, 1};
            size = {};
            return true;
        }
        if (const std::size_t comma = part.find(','); comma != part.npos) {
            return readNumber(part.substr(0, comma), offset.x) &&
                   readNumber(part.substr(comma + 1), offset.y);
        }
        if (const std::size_t by = part.find('x'); by != part.npos) {
            return readExtent(part.substr(0, by), share.x, size.x) &&
                   readExtent(part.substr(by + 1), share.y, size.y);
        }
        float margin = 0;
        // A bare number is a margin on all sides: "fill 10" makes the size -20 by -20, as the
        // anchors already span the parent. It is refused unless both shares are 1, so "fill" or
        // "100%x100%" has to come before it.
        if (readNumber(part, margin)) {
            size = Vector2{-2, -2} * margin;
            return share == Vector2{1, 1};
        }
        constexpr std::string_view aboutEdge = "pivot-";
        const bool isPivot = part.starts_with(aboutEdge);
        return isPivot ? readWhere(part.substr(aboutEdge.size()), pivot) : readWhere(part, where);
    }

    static bool readWhere(std::string_view part, Vector2& point) {
        struct Edge {
            std::string_view name;
            float Vector2::* axis;
            float value;
        };
        static constexpr Edge edges[] = {{"left", &Vector2::x, 0},
                                         {"right", &Vector2::x, 1},
                                         {"bottom", &Vector2::y, 0},
                                         {"top", &Vector2::y, 1},
                                         {"center", &Vector2::x, 0.5f}};
        // Both axes start in the middle, so a direction that isn't named stays there: "top" gives
        // (0.5, 1) and "top-left" (0, 1).
        point = {0.5f, 0.5f};
        while (!part.empty()) {
            const std::size_t end = std::min(part.find('-'), part.size());
            const auto edge = std::find_if(std::begin(edges), std::end(edges), [&](const Edge& each) {
                return each.name == part.substr(0, end);
            });
            if (edge == std::end(edges)) return false;
            point.*edge->axis = edge->value;
            part.remove_prefix(std::min(end + 1, part.size()));
        }
        return true;
    }

    // "120", "50%" or "100%-80".
    static bool readExtent(std::string_view text, float& share, float& size) {
        // Both are reset, so an extent without a percent sign drops an earlier share. "100%-80" is
        // cut behind the sign into a share of 1 and a size of -80.
        share = size = 0;
        if (const std::size_t percent = text.find('%'); percent != text.npos) {
            if (!readNumber(text.substr(0, percent), share)) return false;
            share /= 100;
            text.remove_prefix(percent + 1);
            if (text.empty()) return true;
        }
        return readNumber(text, size);
    }

    static bool readNumber(std::string_view text, float& value) {
        // from_chars() takes a minus sign but no plus, which "50%+20" needs. The whole text has to
        // be used up, so "12a" is no number.
        if (text.starts_with('+')) text.remove_prefix(1);
        const char* end = text.data() + text.size();
        return !text.empty() && std::from_chars(text.data(), end, value).ptr == end;
    }
};

// --- finding ---

// Each name of the path leads to the nearest descendant that bears it.
SceneObject* objectAt(SceneObject& root, std::string_view path) {
    // An empty path is the root itself, which is how ".text" in sayAt() reaches a word of the
    // root. A name that isn't found ends the walk with null.
    SceneObject* object = &root;
    while (object && !path.empty()) {
        const std::size_t end = std::min(path.find('/'), path.size());
        object = object->below(path.substr(0, end));
        path.remove_prefix(std::min(end + 1, path.size()));
    }
    return object;
}

// The object itself or its first behaviour of the kind that a field refers to.
const Object* fitting(const SceneObject& object, const FieldType& type) {
    if (type.fits(&object)) return &object;
    for (const Behaviour* behaviour : object.behaviours()) {
        if (type.fits(behaviour)) return behaviour;
    }
    return nullptr;
}

// "OkButton", "_okButton" and "Ok Button" are one name.
bool isSameName(std::string_view a, std::string_view b) {
    // Gives the next letter or digit in lower case and cuts it off the text; 0 means that none is
    // left. The casts are needed because the character functions are undefined for negative
    // values.
    const auto next = [](std::string_view& text) -> int {
        while (!text.empty() && !std::isalnum(static_cast<unsigned char>(text[0]))) text.remove_prefix(1);
        if (text.empty()) return 0;
        const int letter = std::tolower(static_cast<unsigned char>(text[0]));
        text.remove_prefix(1);
        return letter;
    };
    int letter = 0;
    while ((letter = next(a)) == next(b)) {
        if (letter == 0) return true;
    }
    return false;
}

// --- putting together ---

class Builder {
public:
    SceneObject& build(const Template& asset);

private:
    // One file that takes part, and the object that is its root here.
    struct Source : ContentReader {
        Source(const Template& asset, SceneObject& root, const Source* user)
            : ContentReader(asset.file()), asset(asset), words(asset.words()), root(root), user(user) {}
        void readReference(const FieldType& type, LifeLink& value, const Json& from) override;

        const Template& asset;
        const Json& words;
        SceneObject& root;
        const Source* user;
    };
    // A field as written. Without a behaviour, the first one on the object that has such a field takes it.
    struct Value {
        SceneObject* object;
        Behaviour* behaviour;
        std::string field;
        // Points into a file's words or into made_; both have to last until fill() has read them.
        const Json* json;
        Source* source;
    };

    void place(SceneObject& object, const Template& asset, const Source* user);
    void place(SceneObject& object, const Json& name, const Source& user);
    void layOutPlainly(Source& source);
    void describe(SceneObject& object, const Json& words, Source& source, bool isNew);
    void say(SceneObject& object, const std::string& word, const Json& value, Source& source,
             std::size_t level = 0);
    void sayAt(SceneObject& root, std::string_view path, const Json& value, Source& source,
               std::size_t level = 0);
    void addChildren(SceneObject& object, const Json& children, Source& source);
    void addBehaviours(SceneObject& object, const Json& behaviours, Source& source);
    void addBehaviour(SceneObject& object, const std::string& name, const Json& values, Source& source);
    void changeBehaviour(SceneObject& object, const std::string& name, const Json& values, Source& source);
    void noteValues(Behaviour& behaviour, const Json& values, Source& source);

    bool needsRects(const SceneObject& object) const;
    void giveRects(SceneObject& object);
    void fill();
    void bindAll(SceneObject& object);
    void bind(const Behaviour& behaviour, const Field& field);
    const Object* findTarget(const Behaviour& behaviour, const Field& field) const;
    void bindList(const Behaviour& behaviour, const Field& field);
    std::vector<SceneObject*> below(const SceneObject& object) const;

    // Deques, because values_, copies_ and origins_ point to elements, and adding at the end of a
    // deque doesn't move those already there.
    std::deque<Source> sources_;
    std::deque<Json> made_;  // words that no file says
    // The files that an object is the root of; each extends or places the next.
    std::map<const SceneObject*, std::vector<Source*>> copies_;
    std::set<const SceneObject*> used_;       // by "use"
    std::set<const SceneObject*> cameAlong_;  // right below such an object, from its own template
    std::set<const SceneObject*> inSpace_;    // by "at"
    std::map<const SceneObject*, Placing> placings_;
    std::vector<Value> values_;
    std::set<const void*> written_;  // fields that are not to be bound
    // Which file added a behaviour and on which line, for layOutPlainly() and the complaints of
    // bind(). A behaviour made without addBehaviour(), such as the UiRect of a "rect", has no
    // entry.
    std::map<const Behaviour*, std::pair<const Source*, int>> origins_;
};

SceneObject& Builder::build(const Template& asset) {
    SceneObject& root = SceneObject::offstage(asset.name());
    place(root, asset, nullptr);
    // Comes before fill() and bindAll(), which look for targets among the behaviours, so that a
    // reference to a UiRect finds the added ones too.
    if (needsRects(root)) giveRects(root);
    fill();
    bindAll(root);
    return root;
}

// --- the first pass: objects, behaviours and their places ---

// Makes the object the root of a copy of the template.
void Builder::place(SceneObject& object, const Template& asset, const Source* user) {
    // The file enters copies_ before its words are read, so a "base" in it lands behind it. say()
    // relies on this order, from the file that extends to the one that is extended.
    Source& source = sources_.emplace_back(asset, object, user);
    copies_[&object].push_back(&source);
    describe(object, source.words, source, true);
    if (!source.words.has("children") && !source.words.has("set")) layOutPlainly(source);
}

void Builder::place(SceneObject& object, const Json& name, const Source& user) {
    const auto asset = AssetLibrary::exists("Template", name.asText())
                           ? AssetLibrary::load<Template>(name.asText())
                           : nullptr;
    if (!asset) return user.complain(name.line(), "there is no template \"" + name.asText() + "\"");
    // Follows the users up to the outermost file. If A uses B and B names A, the chain from B is
    // B, A, and the second step stops what would be an endless recursion.
    for (const Source* outer = &user; outer; outer = outer->user) {
        if (&outer->asset == asset.get()) return user.complain(name.line(), "the template would hold itself");
    }
    place(object, *asset, &user);
}

// Gives the references that this file leaves open something to bind to.
void Builder::layOutPlainly(Source& source) {
    std::vector<const Field*> open;
    const Behaviour* view = nullptr;
    for (const Behaviour* behaviour : source.root.behaviours()) {
        // Only behaviours that this very file added count; those of a base had their turn when the
        // base was placed.
        if (origins_[behaviour].first != &source) continue;
        for (const Field& field : fieldsOf(*behaviour)) {
            const bool isWritten = std::any_of(values_.begin(), values_.end(), [&](const Value& value) {
                return value.behaviour == behaviour && value.field == field.name;
            });
            if (isWritten || field.type->kind != FieldKind::Reference || field.type->isOptional) continue;
            if (findTarget(*behaviour, field)) continue;
            open.push_back(&field);
            view = behaviour;
        }
    }
    if (open.empty()) return;
    // Kept in made_, as the values noted from it are read only in fill(). If several behaviours
    // have open fields, the last of them is the view, but the fields of all are passed on.
    const Json& words = made_.emplace_back(plainLayout(*view, open));
    if (!source.words.has("base") && words.has("base")) place(source.root, words["base"], source);
    // Goes through say() and not straight to addChildren(), so that a base whose "words" send
    // "children" elsewhere in its tree is obeyed.
    say(source.root, "children", words["children"], source);
}

void Builder::describe(SceneObject& object, const Json& words, Source& source, bool isNew) {
    if (!words.isObject()) return source.complain(words.line(), "an object was expected");
    // "base" and "use" come first, wherever they stand in the Json: this object's own words must
    // find the objects these bring, and must follow them in values_ to win. After either, a
    // capitalised word means a behaviour that is already there.
    if (const Json* base = words.find("base")) {
        place(object, *base, source);
        isNew = false;
    }
    if (const Json* use = words.find("use")) {
        used_.insert(&object);
        place(object, *use, source);
        // Taken now, before this object's own "children" are added, so that below() still shows
        // those.
        cameAlong_.insert(object.children().begin(), object.children().end());
        isNew = false;
    }
    for (const auto& [word, value] : words.members()) {
        if (word == "base" || word == "use" || word == "words") continue;
        if (word == className<UiRect>())
            noteValues(object.rect() ? *object.rect() : object.add<UiRect>(), value, source);
        else if (!std::isupper(static_cast<unsigned char>(word[0])))
            say(object, word, value, source);
        else if (isNew)
            addBehaviour(object, word, value, source);
        else
            changeBehaviour(object, word, value, source);
    }
}

// A word means what the templates behind the object made of it, from `level` on; else it belongs to the
// notation or is a field of one of the object's behaviours.
void Builder::say(SceneObject& object, const std::string& word, const Json& value, Source& source,
                  std::size_t level) {
    const std::vector<Source*>& copies = copies_[&object];
    const auto own = std::find(copies.begin(), copies.end(), &source);
    // A file's own "words" are for those who build on it, so its search starts behind it. If the
    // file isn't a copy on this object, as when it placed a child by "use", the search starts at
    // the level passed in.
    if (own != copies.end()) level = std::max(level, std::size_t(own - copies.begin()) + 1);
    for (; level < copies.size(); ++level) {
        // If a base has "title" as "Panel/Title.text", a file that extends it and says "title"
        // reaches the text of that Title. level + 1 goes along because a path such as ".title"
        // leads back to this object, where the same entry would be found again without end.
        const Json& path = copies[level]->words["words"][word];
        if (path.isText()) return sayAt(object, path.asText(), value, source, level + 1);
    }

    if (word == "children") {
        addChildren(object, value, source);
    } else if (word == "add") {
        addBehaviours(object, value, source);
    } else if (word == "set") {
        for (const auto& [path, each] : value.members()) sayAt(object, path, each, source);
    } else if (word == "rect") {
        Placing& placing = placings_[&object];
        // After an unreadable part, the parts before it are applied all the same.
        if (!placing.read(value.asText())) source.complain(value.line(), "no rectangle: " + value.text());
        placing.apply(object.rect() ? *object.rect() : object.add<UiRect>());
    } else if (word == "at") {
        // needsRects() and giveRects() pass over a child marked here, and over everything below
        // it.
        inSpace_.insert(&object);
        object.localPosition(
            {float(value[0].asNumber()), float(value[1].asNumber()), float(value[2].asNumber())});
    } else if (word == "turn") {
        object.localAngles(
            {float(value[0].asNumber()), float(value[1].asNumber()), float(value[2].asNumber())});
    } else if (word == "scale") {
        const auto factor = [&](std::size_t i) {
            return float(value.isList() ? value[i].asNumber(1) : value.asNumber(1));
        };
        object.localScale({factor(0), factor(1), factor(2)});
    } else if (word == "active") {
        object.active(value.asBool(true));
    } else if (word == "tag") {
        object.tag(value.asText());
    } else if (word == "layer") {
        const auto layer = enumValue(layerNames, value.asText());
        if (!layer) source.complain(value.line(), "there is no layer " + value.text());
        object.layer(Layer(layer.value_or(0)));
    } else {
        // No behaviour is looked for yet, since one that has the field may come with a later word;
        // fill() chooses.
        values_.push_back({&object, nullptr, word, &value, &source});
    }
}

// "Panel/Title" takes an object's words, "Panel/Title.text" the value of one word.
void Builder::sayAt(SceneObject& root, std::string_view path, const Json& value, Source& source,
                    std::size_t level) {
    // The last dot counts, so the name of a word can't hold one. Without a dot, npos is cut to the
    // size and the whole path names an object.
    const std::size_t dot = std::min(path.rfind('.'), path.size());
    SceneObject* object = objectAt(root, path.substr(0, dot));
    if (!object) {
        source.complain(value.line(), "there is nothing at \"" + std::string(path.substr(0, dot)) + "\"");
    } else if (dot == path.size()) {
        describe(*object, value, source, false);
    } else {
        // The level holds only for the root it was counted on; another object has its own list of
        // copies and starts at the first.
        say(*object, std::string(path.substr(dot + 1)), value, source, object == &root ? level : 0);
    }
}

void Builder::addChildren(SceneObject& object, const Json& children, Source& source) {
    // Makes new objects each time, so "children" adds to what a base brought; "set" is the way to
    // change what is there.
    for (const auto& [name, words] : children.members()) {
        SceneObject& child = SceneObject::offstage(name);
        child.enter(&object);
        describe(child, words, source, true);
    }
}

// "Glow", ["Glow", "Shadow"] or {"Glow": {...}}
void Builder::addBehaviours(SceneObject& object, const Json& behaviours, Source& source) {
    if (behaviours.isText()) addBehaviour(object, behaviours.asText(), behaviours, source);
    for (const Json& each : behaviours.items()) addBehaviours(object, each, source);
    for (const auto& [name, values] : behaviours.members()) addBehaviour(object, name, values, source);
}

void Builder::addBehaviour(SceneObject& object, const std::string& name, const Json& values, Source& source) {
    const ClassInfo* info = ClassInfo::find(name);
    // A sample is made and thrown away just to learn whether the class is a Behaviour; the real
    // one comes from object.add(). An unknown name, a class without `make` and a class of another
    // kind end in the same complaint.
    const std::unique_ptr<Record> sample(info && info->make ? info->make() : nullptr);
    if (!dynamic_cast<Behaviour*>(sample.get())) {
        return source.complain(values.line(), "there is no behaviour \"" + name + "\"");
    }
    Behaviour& behaviour = object.add(*info);
    origins_[&behaviour] = {&source, values.line()};
    noteValues(behaviour, values, source);
}

void Builder::changeBehaviour(SceneObject& object, const std::string& name, const Json& values,
                              Source& source) {
    for (Behaviour* behaviour : object.behaviours()) {
        if (behaviour->type().name == name) return noteValues(*behaviour, values, source);
    }
    source.complain(values.line(), "no " + name + " came with \"" + object.name() + "\"; \"add\" makes one");
}

void Builder::noteValues(Behaviour& behaviour, const Json& values, Source& source) {
    for (const auto& [field, value] : values.members()) {
        values_.push_back({&behaviour.object(), &behaviour, field, &value, &source});
    }
}

bool Builder::needsRects(const SceneObject& object) const {
    // One object that has or needs a rectangle, outside the children placed by "at", is enough for
    // giveRects() to treat the whole tree.
    if (object.rect() || std::ranges::any_of(object.all<Behaviour>(), &Behaviour::needsRect)) return true;
    return std::any_of(object.children().begin(), object.children().end(), [&](const SceneObject* child) {
        return !inSpace_.contains(child) && needsRects(*child);
    });
}

void Builder::giveRects(SceneObject& object) {
    if (!object.rect()) object.add<UiRect>().stretch();
    for (SceneObject* child : object.children()) {
        if (!inSpace_.contains(child)) giveRects(*child);
    }
}

// --- the second pass: values ---

void Builder::fill() {
    for (const Value& value : values_) {
        const auto& behaviours = value.object->behaviours();
        const auto taker = std::find_if(behaviours.begin(), behaviours.end(), [&](const Behaviour* each) {
            return value.behaviour ? each == value.behaviour : findField(*each, value.field) != nullptr;
        });
        const Field* field = taker == behaviours.end() ? nullptr : findField(**taker, value.field);
        if (field) {
            // Marked before it is read, so a value that fails is reported once and not bound by
            // name afterwards. A null marks the field as well, which is how content keeps a
            // reference empty.
            written_.insert(field->in(**taker));
            try {
                value.source->read(*field->type, field->in(**taker), *value.json);
            } catch (const JsonError& error) {
                value.source->complain(error.line, value.field + ": " + error.problem);
            }
        } else if (value.behaviour && value.field == "enabled") {
            value.behaviour->enabled(value.json->asBool(true));
        } else {
            const std::string who = value.behaviour ? std::string(value.behaviour->type().name)
                                                    : "\"" + value.object->name() + "\"";
            value.source->complain(value.json->line(), who + " has no field \"" + value.field + "\"");
        }
    }
}

void Builder::Source::readReference(const FieldType& type, LifeLink& value, const Json& from) {
    // Emptied first, so that a path that leads nowhere doesn't leave an earlier file's link in
    // place.
    value = LifeLink();
    if (from.isNull()) return;
    // Paths start at the root of the file that wrote them, so a template's references hold
    // wherever it is placed.
    const SceneObject* object = from.isText() ? objectAt(root, from.asText()) : nullptr;
    const Object* target = object ? fitting(*object, type) : nullptr;
    if (!target) throw JsonError("there is no " + std::string(type.name) + " at " + from.text(), from.line());
    value = LifeLink(target);
}

// --- the third pass: references that nobody wrote ---

void Builder::bindAll(SceneObject& object) {
    for (const Behaviour* behaviour : object.behaviours()) {
        for (const Field& field : fieldsOf(*behaviour)) {
            if (written_.contains(field.in(*behaviour))) continue;
            if (field.type->kind == FieldKind::Reference)
                bind(*behaviour, field);
            else if (field.type->kind == FieldKind::List && field.type->element->kind == FieldKind::Reference)
                bindList(*behaviour, field);
        }
    }
    for (SceneObject* child : object.children()) bindAll(*child);
}

// All descendants in order, without those that came along with what "use" placed.
std::vector<SceneObject*> Builder::below(const SceneObject& object) const {
    std::vector<SceneObject*> result;
    // Goes depth first, parents before children. If a panel uses a button template with a "Label"
    // in it, a behaviour on the panel sees the button and what was added below it, but not that
    // "Label". A behaviour on the button does, as the starting object counts as not used.
    const auto collect = [&](const auto& self, const SceneObject& from, bool isUsed) -> void {
        for (SceneObject* child : from.children()) {
            if (isUsed && cameAlong_.contains(child)) continue;
            result.push_back(child);
            self(self, *child, used_.contains(child));
        }
    };
    collect(collect, object, false);
    return result;
}

const Object* Builder::findTarget(const Behaviour& behaviour, const Field& field) const {
    for (const SceneObject* object : below(behaviour.object())) {
        if (!isSameName(object->name(), field.name)) continue;
        if (const Object* target = fitting(*object, *field.type)) return target;
    }
    // Only a required reference falls back to another behaviour on the same object, whatever its
    // name; an optional one stays empty.
    if (field.type->isOptional) return nullptr;
    for (const Behaviour* sibling : behaviour.object().behaviours()) {
        if (sibling != &behaviour && field.type->fits(sibling)) return sibling;
    }
    return nullptr;
}

void Builder::bind(const Behaviour& behaviour, const Field& field) {
    const Object* target = findTarget(behaviour, field);
    *static_cast<LifeLink*>(field.in(behaviour)) = LifeLink(target);
    // A behaviour without an entry gets an empty one here, whose null source keeps it out of the
    // complaints.
    const auto& [source, line] = origins_[&behaviour];
    if (target || field.type->isOptional || !source) return;
    source->complain(line, std::string(behaviour.type().name) + "." + std::string(field.name) +
                               " is unbound: no " + std::string(field.type->name) + " of that name below");
}

void Builder::bindList(const Behaviour& behaviour, const Field& field) {
    std::vector<SceneObject*> candidates = below(behaviour.object());
    const auto named = std::find_if(candidates.begin(), candidates.end(), [&](const SceneObject* each) {
        return isSameName(each->name(), field.name);
    });
    const FieldType& element = *field.type->element;
    // With an object "Slots" below, the list field "_slots" takes that object's direct children.
    // Without one, it takes whatever fits among all that below() gives.
    if (named != candidates.end())
        candidates = std::vector<SceneObject*>((*named)->children());
    else if (element.name == className<SceneObject>())
        return;  // everything would fit
    for (const SceneObject* object : candidates) {
        const Object* target = fitting(*object, element);
        if (!target) continue;
        field.type->container->add(field.in(behaviour), [&](void*, void* link) {
            *static_cast<LifeLink*>(link) = LifeLink(target);
        });
    }
}

}  // namespace

SceneObject& buildTemplate(const Template& asset) { return Builder().build(asset); }
