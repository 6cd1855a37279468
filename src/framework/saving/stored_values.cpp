/*
 * Keeps a component and its stored value in step: load_ fills the component from what is stored,
 * and save_ writes it whenever its group reports a change. Both are functions made at
 * construction, either here for flags, numbers and texts or by the caller. The free functions at
 * the end read single values, refusing or clamping those that make no sense, and work out from
 * when a running time counts if its start lies ahead of the clock.
 */
#include "framework/saving/stored_values.h"

#include "ecs/typed_entity.h"
#include "engine/base/preferences.h"
#include "framework/saving/player_prefs.h"
#include "framework/saving/user_data.h"

// --- a unique component under a key ---

using Number = ValueComponent<std::int32_t>;
using Text = ValueComponent<std::string>;

// A record that is no Number must be a Text, or the cast to a reference throws; the constructor
// has refused other kinds by then.
static void load(IComponent& record, const std::string& key, const StoredNumber& number,
                 const std::string& fallback) {
    if (auto* whole = dynamic_cast<Number*>(&record))
        whole->Value = storedNumber(key, number.fallback, number.lowest, number.highest);
    else
        dynamic_cast<Text&>(record).Value = UserData::Instance().GetString(key, fallback);
}

static void save(const IComponent& record, const std::string& key) {
    if (const auto* whole = dynamic_cast<const Number*>(&record))
        UserData::Instance().SetInt(key, whole->Value);
    else
        UserData::Instance().SetString(key, dynamic_cast<const Text&>(record).Value);
}

StoredValue::StoredValue(IContext& context, IGroup& holders, std::string key, StoredNumber number,
                         std::string fallback)
    : StoredValue(context, holders, nullptr, nullptr) {
    // Made only to look at its type, so that a component which can't be stored this way fails at
    // construction and not at its first load.
    const std::unique_ptr<IComponent> example = component_.make();
    if (!isFlag_ && !dynamic_cast<Number*>(example.get()) && !dynamic_cast<Text*>(example.get()))
        throw std::logic_error(std::string(component_.name) + " needs a way of its own to be stored");
    // Key, number and fallback are copied, as the function outlives the constructor's arguments.
    // The context is held by reference and has to outlive this system.
    load_ = [=, this, &context] {
        Entity& holder = context.holderOf(index_);
        // A flag is either there or not, so one stored as false leaves no entity behind to carry
        // it.
        if (isFlag_ && !UserData::Instance().GetBool(key)) return holder.Destroy();
        IComponent& record = holder.CreateComponent(index_);
        if (!isFlag_) load(record, key, number, fallback);
        holder.ReplaceComponent(index_, &record);
    };
    save_ = [=, this](const Entity& holder) {
        // For a flag this runs on removal too, when the holder no longer has it, and so stores
        // false. Other components are saved only when added, so their last value stays stored
        // after they are removed.
        if (isFlag_)
            UserData::Instance().SetBool(key, holder.HasComponent(index_));
        else
            save(holder.GetComponent(index_), key);
    };
}

// --- any component ---

StoredValue::StoredValue(IContext& context, IGroup& holders, std::function<void()> load,
                         std::function<void(const Entity&)> save)
    : holders_(holders),
      index_(holders.matcher().indices().front()),
      component_(context.contextInfo().components[std::size_t(index_)]),
      isFlag_(dynamic_cast<const FlagComponent*>(component_.make().get())),
      load_(std::move(load)),
      save_(std::move(save)) {}

SystemClass StoredValue::systemClass() const {
    return SystemClass::named("Stored" + std::string(component_.name));
}

void StoredValue::Initialize() {
    // Listening starts before the load, so a change that the load itself makes in the group is
    // stored as well.
    holders_.OnEntityAdded += {this, &StoredValue::whenChanged};
    if (isFlag_) holders_.OnEntityRemoved += {this, &StoredValue::whenChanged};
    // Without a load there is nothing to repeat either, so this way leaves before it listens to
    // Loaded.
    if (!load_) return holders_.each(save_);
    load_();
    UserData::Instance().Loaded += {this, &StoredValue::loadAgain};
}

void StoredValue::TearDown() {
    UserData::Instance().Loaded -= {this, &StoredValue::loadAgain};
    holders_.OnEntityAdded -= {this, &StoredValue::whenChanged};
    if (isFlag_) holders_.OnEntityRemoved -= {this, &StoredValue::whenChanged};
}

void StoredValue::loadAgain() { load_(); }
void StoredValue::whenChanged(IGroup&, Entity& holder, int, IComponent&) { save_(holder); }

// --- what is stored ---

static void reportDamage(const std::string& key) { logWarning("Saving", key + " is damaged"); }

std::int32_t storedNumber(const std::string& key, std::int32_t fallback, std::int32_t lowest,
                          std::int32_t highest) {
    // Reads the preferences directly, so unlike UserData::GetInt it doesn't store the fallback.
    // The fallback must lie in the range as well: -1 with the default lowest of 0 is logged as
    // damage and comes back as 0.
    const std::int32_t number = Preferences::getInt(key, fallback);
    if (number < lowest || number > highest) reportDamage(key);
    return std::clamp(number, lowest, highest);
}

std::optional<std::int32_t> storedCount(const std::string& key, std::int32_t highest) {
    if (!Preferences::has(key)) return {};
    // Should getInt have to fall back although the key is there, -1 fails the check below and
    // counts as damage.
    const std::int32_t count = Preferences::getInt(key, -1);
    if (count >= 0 && count <= highest) return count;
    reportDamage(key);
    return {};
}

static std::string textOf(DateTime time, char separator) {
    return toText(time, "yyyy-MM-dd") + separator + toText(time, "HH:mm:ss");
}

std::optional<DateTime> storedLocalTime(const std::string& key, char separator) {
    if (!Preferences::has(key)) return {};
    const std::string text = Preferences::getText(key);
    std::string standard = text;
    std::ranges::replace(standard, separator, 'T');
    const std::optional<DateTime> time = DateTime::parse(standard);
    // Writing the time out again must give the very same text. If the parser took "2026-3-1
    // 09:30:00", it would come back as "2026-03-01 09:30:00" and be refused.
    if (time && textOf(*time, separator) == text && time->year() > 1) return time->withKind(DateKind::Local);
    reportDamage(key);
    return {};
}

void storeLocalTime(const std::string& key, DateTime time, char separator) {
    Preferences::setText(key, textOf(time, separator));
}

std::int64_t countedFrom(std::int64_t start, std::int64_t& seenAhead, std::int64_t now) {
    if (start <= now) {
        seenAhead = 0;
        return start;
    }
    // With start 100 and now 40, seenAhead becomes 40 and is returned; at 60 it is still 40, so 20
    // have passed. If the clock falls back to 30, it drops to 30, so the result never lies after
    // now. From 100 on, the start itself counts and the mark returns to 0.
    if (seenAhead == 0 || seenAhead > now) seenAhead = now;
    return seenAhead;
}

std::int64_t countedFrom(std::int64_t start, const std::string& seenAheadKey, std::int64_t now) {
    const std::int64_t before = PlayerPrefs::GetLong(seenAheadKey);
    std::int64_t seenAhead = before;
    const std::int64_t counted = countedFrom(start, seenAhead, now);
    // Writes only when the mark has changed, so asking often doesn't store each time. An absent
    // key reads as 0, which means not seen ahead.
    if (seenAhead != before) PlayerPrefs::SetLong(seenAheadKey, seenAhead);
    return counted;
}

// Compares bare ticks with local time and converts nothing, so the start has to be local too. The
// mark is in ticks here, so its key can't be shared with the version that counts seconds.
DateTime countedFrom(DateTime start, const std::string& seenAheadKey) {
    return DateTime(countedFrom(start.ticks(), seenAheadKey, Clock::now().ticks()), start.kind());
}
