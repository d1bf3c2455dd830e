# Sourced by run and test: installs what is missing of the packages named, and says so.
install_packages() {
    local missing=()
    for package in "$@"; do
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    local sudo=""
    [ "$(id -u)" = 0 ] || sudo=sudo
    echo "Installing with apt-get: ${missing[*]}"
    $sudo env DEBIAN_FRONTEND=noninteractive apt-get update -qq
    $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

BUILD_PACKAGES=(g++ cmake ninja-build libirrlicht-dev libgl-dev libx11-dev libcurl4-openssl-dev libssl-dev
    zlib1g-dev libfreetype-dev librsvg2-bin fontconfig fonts-roboto-unhinted fonts-oxygen libgl1-mesa-dri ca-certificates
    util-linux)
TEST_PACKAGES=(libgtest-dev libgmock-dev libbenchmark-dev nlohmann-json3-dev libinih-dev xvfb openbox xdotool
    x11-utils glslang-tools openssl clang-format)
