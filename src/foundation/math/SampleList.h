#pragma once

#include <algorithm>
#include <cstddef>
#include <limits>
#include <memory>
#include <vector>

#include "foundation/math/angles.h"

/// Times in seconds. A list keeps 3 * sigma / resolution samples.
struct SampleListSettings {
    double resolution;    // a sample that comes this soon after the newest one is ignored
    double sigma;         // width of the bell curve that weighs the samples
    bool angles = false;  // the values are degrees: from 350 to 10 is 20
};

/// The last samples of a measured value: smooths it, and feeds lists with its derivative and its integral.
/// Values are double or irr::core::vector3d<double>. Belongs to one thread.
template <class Value>
class SampleList {
public:
    struct Sample {
        Value value{};
        double time = 0;
    };

    explicit SampleList(const SampleListSettings& settings) : angles_(settings.angles) {
        setWindow(settings.resolution, settings.sigma);
    }
    SampleList(const SampleListSettings& settings, Value firstValue, double firstTime)
        : SampleList(settings) {
        append({firstValue, firstTime});
    }

    /// Adds a list that receives the change per second between each two samples, at the time between them.
    SampleList& addDerivative(const SampleListSettings& settings, Value firstValue, double firstTime) {
        derivative_ = std::make_unique<SampleList>(settings, firstValue, firstTime);
        return *derivative_;
    }

    /// Adds a list that receives the integral up to each sample. It goes on from the first value.
    SampleList& addIntegral(const SampleListSettings& settings, Value firstValue, double firstTime) {
        integral_ = std::make_unique<SampleList>(settings, firstValue, firstTime);
        return *integral_;
    }

    /// Takes samples older than the newest one as well: some clocks start again at midnight.
    void addSample(Value value, double time);

    /// Forgets the newest sample, here and in the lists that it feeds. False when only one is left.
    bool popLastSample();

    /// The mean of all samples, which count less the older they are. Cheap until the samples change.
    Value calcLastValueBlured();

    /// The mean time of the samples in the last calcLastValueBlured(), weighed alike.
    double bluredTime() const { return blured_.time; }

    /// Samples beyond the new capacity go with the next sample that is added.
    void setWindow(double resolution, double sigma);

    /// All zero when there is no sample.
    Sample newest() const { return count_ > 0 ? (*this)[count_ - 1] : Sample{}; }

    std::size_t size() const { return count_; }

    /// From the oldest sample on.
    const Sample& operator[](std::size_t index) const {
        const std::size_t place = oldest_ + index;
        return ring_[place < ring_.size() ? place : place - ring_.size()];
    }

    std::size_t capacity() const { return capacity_; }
    double resolution() const { return resolution_; }
    double sigma() const { return sigma_; }

    /// Null without such a list.
    SampleList* derivative() { return derivative_.get(); }
    SampleList* integral() { return integral_.get(); }

private:
    void append(const Sample& sample);
    void dropOldest(std::size_t count);

    double resolution_;
    double sigma_;
    bool angles_;
    std::size_t capacity_;
    std::vector<Sample> ring_;  // grows to one more than the capacity, then never again
    std::size_t oldest_ = 0;
    std::size_t count_ = 0;
    Sample blured_;
    bool changed_ = true;  // since blured_ was worked out
    std::unique_ptr<SampleList> derivative_;
    std::unique_ptr<SampleList> integral_;
};

template <class Value>
void SampleList<Value>::addSample(Value value, double time) {
    const Sample previous = newest();
    if (time >= previous.time && time - previous.time <= resolution_) return;
    changed_ = true;
    append({value, time});
    if (count_ > capacity_) dropOldest(count_ - capacity_);
    if (count_ < 2 || time == previous.time) return;

    const double step = time - previous.time;
    if (derivative_) {
        Value change = value - previous.value;
        if (angles_) change = Angle180(change);
        derivative_->addSample(change / step, 0.5 * previous.time + 0.5 * time);
    }
    if (integral_) {
        const Value area = (previous.value + value) * (0.5 * step);
        integral_->addSample(integral_->newest().value + area, time);
    }
}

template <class Value>
bool SampleList<Value>::popLastSample() {
    if (count_ <= 1) return false;
    --count_;
    changed_ = true;
    if (integral_) integral_->popLastSample();
    if (derivative_) derivative_->popLastSample();
    return true;
}

template <class Value>
Value SampleList<Value>::calcLastValueBlured() {
    if (!changed_) return blured_.value;
    if (count_ == 0) return {};
    const double now = newest().time;
    Sample sum;
    double weights = 0;
    for (std::size_t i = count_; i-- > 0;) {
        const Sample& sample = (*this)[i];
        if (now - sample.time > 8 * sigma_) break;  // from here on the weights are lost in rounding
        const double weight = gauss(now - sample.time, sigma_);
        sum.value += sample.value * weight;
        sum.time += sample.time * weight;
        weights += weight;
    }
    blured_ = {sum.value / weights, sum.time / weights};
    changed_ = false;
    return blured_.value;
}

template <class Value>
void SampleList<Value>::setWindow(double resolution, double sigma) {
    resolution_ = resolution;
    sigma_ = sigma;
    const double samples = sigma * 3 / resolution;
    constexpr double most = std::numeric_limits<int>::max();
    capacity_ = samples >= 1 ? static_cast<std::size_t>(std::min(samples, most)) : 0;
}

template <class Value>
void SampleList<Value>::append(const Sample& sample) {
    if (count_ == ring_.size()) {
        std::rotate(ring_.begin(), ring_.begin() + oldest_, ring_.end());
        oldest_ = 0;
        ring_.resize(std::max(count_ + 1, std::min(count_ * 2, capacity_ + 1)));
    }
    const std::size_t place = oldest_ + count_++;
    ring_[place < ring_.size() ? place : place - ring_.size()] = sample;
}

template <class Value>
void SampleList<Value>::dropOldest(std::size_t count) {
    oldest_ = (oldest_ + count) % ring_.size();
    count_ -= count;
}
