#include "panels/NoSetupGUIPanelFactory.h"

#include "graphics/drawing/Drawer2D.h"
#include "shell/Context.h"

NoSetupGUIPanelFactory::NoSetupGUIPanelFactory(Context& context, const std::string& preview,
                                               const std::string& name)
    : IPanelFactory(context), name_(name), preview_(context.getPicture(preview)) {}

void NoSetupGUIPanelFactory::renderPreview(const irr::core::recti& area) {
    context_.drawer->draw(preview_, area);
}
