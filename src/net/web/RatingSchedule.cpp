#include "net/web/RatingSchedule.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

static constexpr std::int64_t secsPerDay = 24 * 60 * 60;

RatingSchedule::RatingSchedule(std::string path, int days, int launches, int maxPrompts, std::int64_t now)
    : path_(std::move(path)), days_(days), launches_(launches), maxPrompts_(maxPrompts) {
    const IniFile file(path_);
    const auto read = [&file](const char* key) { return convertStringTo<std::int64_t>(file.get("", key)); };
    const bool hasStarted = file.isAvailable("", "countedSince");
    countedSince_ = hasStarted ? std::clamp<std::int64_t>(read("countedSince"), 0, now) : now;
    launchCount_ = static_cast<int>(std::clamp<std::int64_t>(read("launches"), 0, launches_)) + 1;
    promptCount_ = static_cast<int>(std::clamp<std::int64_t>(read("prompts"), 0, maxPrompts_));
    save();
}

bool RatingSchedule::isDue(std::int64_t now) const {
    return promptCount_ < maxPrompts_ && launchCount_ >= launches_ &&
           now - countedSince_ >= days_ * secsPerDay;
}

void RatingSchedule::postpone(std::int64_t now) {
    countedSince_ = now;
    launchCount_ = 0;
    ++promptCount_;
    save();
}

void RatingSchedule::end() {
    promptCount_ = maxPrompts_;
    save();
}

void RatingSchedule::save() const {
    IniFile file;
    file.set("", "countedSince", std::to_string(countedSince_));
    file.set("", "launches", std::to_string(launchCount_));
    file.set("", "prompts", std::to_string(promptCount_));
    std::ignore = file.save(path_);  // at worst the question comes once more
}
