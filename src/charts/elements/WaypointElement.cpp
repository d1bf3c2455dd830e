/*
 * Stores and labels waypoints, and supplies the two steps for joining duplicates: equals() tells
 * whether two elements mean the same waypoint, and merge() adds what the other one knows. The five
 * flags run through the whole code, so a new one needs its place in the field list, the key list,
 * the kind info and the merge.
 */
#include "charts/elements/WaypointElement.h"

#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/base/fields.h"
#include "foundation/geo/geodesy.h"

// The flags have no names in the record, only their place, so their order must not change.
static void waypointFields(auto record, auto& waypoint) {
    record.latitudeFirst(waypoint.position);
    record(waypoint.identifier, waypoint.remarks, waypoint.highAltitudeUse, waypoint.lowAltitudeUse,
           waypoint.usedByAirways, waypoint.isPublic, waypoint.reportingPoint);
}

static void waypointKeys(const auto& keys, auto& waypoint) {
    keys.position(waypoint.position);
    keys("Ident", waypoint.identifier);
    keys("Rem", waypoint.remarks);
    keys.flag("highAltUsage", waypoint.highAltitudeUse);
    keys.flag("lowAltUsage", waypoint.lowAltitudeUse);
    keys.flag("usedByAirways", waypoint.usedByAirways);
    keys.flag("pub", waypoint.isPublic);
    keys.flag("rp", waypoint.reportingPoint);
}

std::string WaypointElement::getIndicatedLabel(bool longForm, const units::UnitConverter&) const {
    if (!longForm) return identifier;
    // A waypoint that isn't public hides its identifier in the long form, though the short form
    // still gives it.
    return isPublic ? identifier + " - Waypoint" : "Waypoint (non public)";
}

std::string WaypointElement::createHTI(const units::UnitConverter&) const {
    return DetailsPage::ofRemarks(remarks);
}

unsigned WaypointElement::getKindInfo() const {
    // Each flag has a bit of its own, so that a reader of the kind info can test them separately.
    return (highAltitudeUse ? highAltitudeBit : 0) | (lowAltitudeUse ? lowAltitudeBit : 0) |
           (usedByAirways ? airwaysBit : 0) | (isPublic ? publicBit : 0) |
           (reportingPoint ? reportingPointBit : 0);
}

void WaypointElement::setDefaults() { *this = {}; }

void WaypointElement::write(ByteWriter& record) const { waypointFields(RecordWriter(record, type), *this); }

void WaypointElement::readFromBuffer(ByteReader& record) { waypointFields(RecordReader(record), *this); }

void WaypointElement::writeToIni(IniFile& ini) const {
    waypointKeys(KeyWriter(ini), *this);
    writeDescriptor(ini);
}

void WaypointElement::setFromIni(const IniFile& ini) { waypointKeys(KeyReader(ini), *this); }

bool WaypointElement::equals(const IChartElement& element) const {
    const auto* other = elementCast<WaypointElement>(&element);
    // Both tests are needed, because an identifier can occur again elsewhere in the world. The
    // null check comes first and makes an element of another type unequal.
    return other && identifier == other->identifier &&
           calcDistance2(position, other->position) < samePlaceMetres;
}

void WaypointElement::merge(const IChartElement& element) {
    const auto* other = elementCast<WaypointElement>(&element);
    if (!other) return;
    // "A" and "B" become "A" and "B" on two lines. Remarks are compared as a whole, and identical
    // ones aren't repeated.
    if (remarks.empty())
        remarks = other->remarks;
    else if (!other->remarks.empty() && other->remarks != remarks)
        remarks += '\n' + other->remarks;
    // A flag set in either element ends up set, and none is ever cleared. The identifier and the
    // position stay those of this element.
    for (const auto flag :
         {&WaypointElement::highAltitudeUse, &WaypointElement::lowAltitudeUse,
          &WaypointElement::usedByAirways, &WaypointElement::isPublic, &WaypointElement::reportingPoint})
        if (!(this->*flag)) this->*flag = other->*flag;
}
