#pragma once

#include <string>
#include <vector>

/// Cuts a stream into sentences: "$", a name, a comma, values with commas between them, a line feed.
class LevilOutputParser {
public:
    /// True when the character has completed a sentence.
    bool parse(char c);

    // Of the sentence completed last

    /// With its "$".
    const std::string& getName() const { return name_; }
    std::size_t getValueCount() const { return values_.size(); }
    const std::string& getValue(std::size_t index) const { return values_[index]; }

private:
    void splitSentence();

    enum { Waiting, InName, InValues } state_ = Waiting;
    std::string sentence_;
    std::string name_;
    std::vector<std::string> values_;
};
