# Sourced by run and test.

# Installs what is missing of the packages named, and says so.
install_packages() {
    local missing=()
    for package in "$@"; do
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing with apt-get: ${missing[*]}"
    apt_get update && apt_get install -y --no-install-recommends "${missing[@]}"
}

# Waits up to ten minutes while another apt runs. Its own DPkg::Lock::Timeout holds for dpkg's locks only.
apt_get() {
    local sudo="" errors end=$((SECONDS + 600))
    [ "$(id -u)" = 0 ] || sudo=sudo
    until errors=$($sudo env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -qq "$@" 2>&1 >/dev/null); do
        if [[ $errors != *"Could not get lock"* || $SECONDS -ge $end ]]; then
            echo "$errors" >&2
            return 1
        fi
        echo "Waiting for another installation to end"
        sleep 5
    done
    [ -z "$errors" ] || echo "$errors" >&2 # warnings, such as of a server out of reach
}

# Prepares a build: its folder, then arguments of cmake. One that was made in another folder, which has been copied or
# renamed since, begins anew, and so does the sample flight, whose settings name that folder.
configure() {
    local source
    source=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$1/CMakeCache.txt" 2>/dev/null || true)
    [[ -z $source || $source -ef . ]] || rm -rf "$1" build/sample
    cmake -S . -B "$@" -G Ninja -DCMAKE_BUILD_TYPE=Release >/dev/null
}

BUILD_PACKAGES=(g++ cmake ninja-build libirrlicht-dev libgl-dev libx11-dev libcurl4-openssl-dev libssl-dev
    zlib1g-dev libfreetype-dev librsvg2-bin fontconfig fonts-roboto-unhinted fonts-lato libgl1-mesa-dri ca-certificates
    util-linux)
TEST_PACKAGES=(libgtest-dev libgmock-dev libbenchmark-dev nlohmann-json3-dev libinih-dev xvfb xauth openbox xdotool
    x11-utils x11-xserver-utils glslang-tools openssl clang)
