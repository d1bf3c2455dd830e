/*
 * Turns markup into a stack of open elements with a state machine that gets one character at a
 * time, so the input may stop and go on anywhere. advance() collects names and values in token_
 * and fills tag_ until the '>' of the opening tag; openTag() then moves it onto the stack, where
 * it gathers its text until closeTag() removes it. The callback runs inside advance(), before
 * state_ has its new value, so it must not feed characters to the same parser.
 */
#include "foundation/text/XMLParser.h"

#include <cstdio>
#include <utility>

std::string XMLTag::getInheritance() const {
    std::string names = name;
    for (const XMLTag* tag = parent; tag; tag = tag->parent) names += "->" + tag->name;
    return names;
}

static bool isXMLBlank(char ch) { return ch == '\t' || ch == '\n' || ch == ' '; }

void XMLParser::parse(char ch) {
    if (ch == '\n') ++line_;
    state_ = advance(ch);
}

XMLParser::State XMLParser::advance(char ch) {
    switch (state_) {
        case State::text:
            if (ch == '<') return State::afterOpen;
            // Text outside of all elements has no owner and is dropped.
            if (!open_.empty() && ch != '\n' && ch != '\r') open_.back()->text += ch;
            return State::text;

        case State::afterOpen:
            if (isXMLBlank(ch)) return state_;
            if (ch == '/') return State::closingStart;
            if (ch == '?') return State::skipping;
            if (ch == '!') return State::afterBang;
            token_ = ch;
            return State::tagName;

        case State::tagName:
            if (ch != '>' && ch != '/' && !isXMLBlank(ch)) {
                token_ += ch;
                return state_;
            }
            tag_ = std::make_unique<XMLTag>();
            tag_->name = token_;
            // The character that ended the name may be the '>' or '/' of the tag, so it has to be
            // handled as one inside the tag as well.
            [[fallthrough]];
        case State::inTag:
            if (isXMLBlank(ch)) return State::inTag;
            if (ch == '/') return State::afterSlash;
            if (ch == '>') {
                openTag();
                return State::text;
            }
            token_ = ch;
            return State::attributeName;

        case State::attributeName:
            if (ch == '=') {
                attributeName_ = token_;
                return State::beforeValue;
            }
            if (!isXMLBlank(ch)) token_ += ch;
            return state_;

        case State::beforeValue:
            // Clears the attribute's name, and does so again for each character skipped before the
            // quotation mark, so that the value starts empty.
            token_.clear();
            return ch == '"' ? State::value : state_;

        case State::value:
            if (ch == '"') {
                tag_->attributes[attributeName_] = token_;
                return State::inTag;
            }
            token_ += ch;
            return state_;

        case State::afterSlash:
            if (isXMLBlank(ch)) return state_;
            if (ch == '>') {
                // An element such as <a/> gets both calls, like <a></a>, so a callback needs no
                // special case for it.
                openTag();
                closeTag();
                return State::text;
            }
            token_ = ch;
            return State::attributeName;

        case State::closingStart:
            if (isXMLBlank(ch)) return state_;
            token_ = ch;
            return State::closingName;

        case State::closingName:
            if (ch == '>') {
                // A closing tag without any open element is ignored.
                if (!open_.empty()) {
                    if (open_.back()->name != token_) warnOfClosingTag();
                    closeTag();
                }
                return State::text;
            }
            if (!isXMLBlank(ch)) token_ += ch;
            return state_;

        case State::afterBang:
            if (ch == '-') return State::afterBangDash;
            if (ch == '[') {
                token_ = ch;
                return State::cdataStart;
            }
            token_ = {'!', ch};
            return State::tagName;

        case State::afterBangDash:
            // Only "<!--" starts a comment.
            if (ch == '-') return State::skipping;
            token_ = {'!', '-', ch};
            return State::tagName;

        case State::cdataStart:
            if (ch == '[') return State::cdata;
            token_ += ch;
            return ch >= 'A' && ch <= 'Z' ? state_ : State::tagName;

        case State::cdata:
            if (ch == ']') return State::cdataEnd;
            if (!open_.empty()) open_.back()->cdata += ch;
            return state_;

        case State::cdataEnd:
            return State::skipEnd;

        case State::skipping:
        case State::skipEnd:
            // A further '-' keeps the end possible: in "--->" each dash leads here again, and the
            // '>' then finishes the comment.
            if (ch == '-' || ch == '?') return State::skipEnd;
            return ch == '>' && state_ == State::skipEnd ? State::text : State::skipping;
    }
    return state_;
}

void XMLParser::openTag() {
    // Must come before the push, after which the current element would be the tag itself. The
    // plain pointer stays good: growth of the vector moves only the owning pointers, and the
    // parent is removed after its children.
    tag_->parent = getCurrentDOM();
    open_.push_back(std::move(tag_));
    callback_->OnOpenTag(this);
}

void XMLParser::closeTag() {
    // Before the removal, as the callback looks at the element through getCurrentDOM().
    callback_->OnCloseTag(this);
    domBack();
}

void XMLParser::domBack() {
    if (open_.empty()) {
        std::puts("domBack without dom");
    } else {
        open_.pop_back();
    }
}

void XMLParser::warnOfClosingTag() {
    // Each names all elements around: thousands of them in a deep document would stop the program for
    // minutes.
    constexpr int maxWarnings = 100;
    if (++warnings_ > maxWarnings) return;
    const XMLTag& tag = *open_.back();
    // token_ still holds the name from the closing tag.
    std::printf("WARNING: Closing tag </%s> closes <%s> line: %i\n  See inheritance: %s\n", token_.c_str(),
                tag.name.c_str(), line_, tag.getInheritance().c_str());
}
