/*
 * Turns the words of the command line into an Options value and refuses what doesn't fit. Read
 * walks through the arguments once, and the small readers above it check and convert single
 * values, raising ArgumentError with the option's name. Rules about options that exclude or need
 * each other are checked after the walk, so the order in which they were given doesn't matter.
 * Help is a separate text that Read doesn't use, so a new option has to be entered in both.
 */
#include "player/desktop/Options.h"

#include <cstdio>
#include <cstdlib>

#include "engine/base/Errors.h"

namespace dawn {

namespace {

// "90", "90s", "10m", "2h" or "3d".
double ReadDuration(const std::string& text, const std::string& option) {
    // strtod leaves end behind the last character of the number, so what remains is the unit:
    // "10m" gives 10 and "m", and in the end 600 seconds. With no number at all, end stays at the
    // start of the text.
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    const std::string unit = end;
    // 0 marks a unit that isn't known, and is refused below. The unit must follow directly: "10 m"
    // leaves " m", which matches none.
    const double seconds = unit.empty() || unit == "s" ? 1
                           : unit == "m"               ? 60
                           : unit == "h"               ? 3600
                           : unit == "d"               ? 86400
                                                       : 0;
    // Written as !(number >= 0) so that "nan", which strtod accepts, is refused together with
    // negative numbers. The upper limit applies to the number before its unit is counted in, and
    // also keeps out "inf".
    if (end == text.c_str() || seconds == 0 || !(number >= 0) || number > 1e8) {
        throw ArgumentError(option, "expected a time such as 90s, 10m, 2h or 3d, not \"" + text + "\"");
    }
    return number * seconds;
}

uint64_t ReadNumber(const std::string& text, const std::string& option) {
    // Nineteen digits are at most 9999999999999999999, which fits into 64 bits, so stoull below
    // can't overflow. Letting only digits through also keeps out signs and spaces; stoull would
    // take "-1" and wrap it round to a huge number.
    if (text.empty() || text.size() > 19 || text.find_first_not_of("0123456789") != std::string::npos) {
        throw ArgumentError(option, "expected a whole number, not \"" + text + "\"");
    }
    return std::stoull(text);
}

Vector2 ReadSize(const std::string& text) {
    Vector2 size;
    int read = 0;
    // %n stores how many characters were read and doesn't count in the result, so 2 means that
    // both numbers were there.
    const bool isSize = std::sscanf(text.c_str(), "%fx%f%n", &size.x, &size.y, &read) == 2;
    // The whole text must have been used: of "1920x1080p" only 9 of 10 characters are read, so it
    // is refused. The limits are negated comparisons because %f also accepts "nan", which fails
    // each comparison. Both 100 and 8192 themselves are allowed.
    if (!isSize || read != static_cast<int>(text.size()) || !(size.x >= 100 && size.y >= 100) ||
        !(size.x <= 8192 && size.y <= 8192)) {
        throw ArgumentError("--size", "expected a size such as 1920x1080, not \"" + text + "\"");
    }
    return size;
}

// "friend.example:4747" is enough.
std::string ReadAddress(std::string text) {
    if (text.find("://") == std::string::npos) text = "http://" + text;
    if (!text.starts_with("http://") && !text.starts_with("https://")) {
        throw ArgumentError("--server", "expected an address such as http://192.168.1.5:4747, not \"" + text + "\"");
    }
    // The text has at least its scheme by now, so back() has a character to look at. The result
    // ends with a slash in either case.
    return text.back() == '/' ? text : text + "/";
}

}  // namespace

Options Options::Read(const std::vector<std::string>& arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        // A reference to the element, not to the position: it still names the option after value()
        // has moved i on.
        const std::string& name = arguments[i];
        // Fetches the word after the option and moves i to it, so that the loop doesn't read it as
        // an option. It must be called once for each value. The word is taken as it stands, even
        // if it begins with dashes: "--data --bare" names a folder "--bare".
        auto value = [&]() -> const std::string& {
            if (i + 1 == arguments.size()) throw ArgumentError(name, "something must follow it");
            return arguments[++i];
        };
        // When an option is repeated, the last value counts, except for --tap, which gathers them
        // in order. Where a remainder is taken, larger numbers wrap round instead of being
        // refused: --hour 25 is 1 o'clock, and --city 1003 is city 3. That also keeps them small
        // enough for int, while --seed keeps its full 64 bits. --pause is given in milliseconds
        // and kept in seconds, so 100 becomes 0.1.
        if (name == "--unseen") options.isUnseen = true;
        else if (name == "--for") options.seconds = ReadDuration(value(), name);
        else if (name == "--after") options.after = ReadDuration(value(), name);
        else if (name == "--server") options.server = ReadAddress(value());
        else if (name == "--invite") options.invitesOthers = true;
        else if (name == "--data") options.dataFolder = value();
        else if (name == "--picture") options.picture = value();
        else if (name == "--sound") options.sound = value();
        else if (name == "--tap") options.taps.push_back(value());
        else if (name == "--tour") options.tour = value();
        else if (name == "--size") options.size = ReadSize(value());
        else if (name == "--pause") options.pause = static_cast<double>(ReadNumber(value(), name)) / 1000;
        else if (name == "--seed") options.seed = ReadNumber(value(), name);
        else if (name == "--city") options.city = static_cast<int>(ReadNumber(value(), name) % 1000);
        else if (name == "--event") options.event = static_cast<int>(ReadNumber(value(), name) % 1000);
        else if (name == "--hour") options.view.hour = static_cast<float>(ReadNumber(value(), name) % 24);
        else if (name == "--built") options.view.built = static_cast<int>(ReadNumber(value(), name) % 1000);
        else if (name == "--zoom") options.view.zoom = static_cast<float>(ReadNumber(value(), name) % 1000);
        else if (name == "--bare") options.view.isBare = true;
        else if (name == "--events") options.events = value();
        else if (name == "--cloud") options.cloud = value();
        else if (name == "--developer") options.isDeveloper = true;
        else if (name == "--tutorials") options.hasTutorials = true;
        else if (name == "--automated") options.isAutomated = true;
        else if (name == "--course") options.isCourse = true;
        else if (name == "--days") options.days = static_cast<int>(ReadNumber(value(), name) % 10'000);
        else if (name == "--habit") options.habit = value();
        else if (name == "--listen") options.listensTo = value();
        else if (name == "--battles") options.listsBattles = true;
        else if (name == "--rivals") options.listsRivals = true;
        else if (name == "--worth") options.worthFor = value();
        else if (name == "--runs") options.playsRuns = true;
        else if (name == "--showcase") options.isShowcase = true;
        else if (name == "--help" || name == "-h") options.isHelp = true;
        else throw ArgumentError(name, "there is no such option");
    }
    // These ways to run go neither with another server nor with guests. A new one of that kind
    // must be added here, or both tests below let it pass.
    const bool isAlone = options.isCourse || options.days > 0 || options.listsBattles || options.listsRivals ||
                         options.playsRuns || options.isShowcase;
    if (!options.server.empty() && (isAlone || options.invitesOthers)) {
        throw ArgumentError("--server", "what is asked for beside it goes without another server");
    }
    // Zero days means that --days wasn't given, as that is the default.
    if (!options.habit.empty() && options.days == 0) throw ArgumentError("--habit", "it goes with --days");
    if (options.invitesOthers && isAlone) throw ArgumentError("--invite", "nobody can join that");
    while (options.dataFolder.size() > 1 && options.dataFolder.back() == '/') options.dataFolder.pop_back();
    // Slashes at the end of the data folder are gone by now, so "saves//" is "saves", but "/"
    // alone stays, since it would otherwise become the empty name that stands for the usual place.
    return options;
}

std::string Options::Help() {
    return R"(./play                      builds the game and opens it in a window

  --unseen                  without a window, as fast as the machine can
  --for 10m                 so much time of the game, then it leaves as a player does
  --after 3d                with --unseen or --days: so long after the first day's noon, to go on where --days has ended
  --data FOLDER             for saves and settings, instead of the usual place
  --cloud FOLDER            for saves in the cloud: games that share one go on with each other's, the one chosen last
  --invite                  others can play with you: the game says what they must start theirs with
  --server ADDRESS          plays with others on that game server, instead of the game's own
  --picture FILE.png        what a player sees at the end
  --sound FILE.wav          with --unseen: what he hears up to there
  --tap NAME                on a widget or a thing in the world, before the picture; may be repeated. "A>B" drags A to B
  --pause 100               milliseconds after each of them, instead of a second
  --size 1920x1080          with --unseen: as in a window of that size
  --tour FILE               with --unseen: steps and pictures, one a line; see player/showcase/Tour.h
  --city 3                  begins in that city, with all before it done
  --event 3                 begins in the city of that event: 0 the ranch, 1 the bullets, 2 the sea floor, 3 the fair
  --hour 21                 for the picture: at that hour of the city's day,
  --built 4                 with so many levels of each building,
  --zoom 72                 with so many metres from the middle to the top, as far as a player can see
  --bare                    and without the display
  --automated               the game plays itself, quickly in a window and as a person would without one
  --course                  it does so unseen until it has finished the first city, and prints how it went
  --days 90                 it lives so many days with the game, unseen, and prints how each week went
  --habit never-away        with --days: how it lives. The others are usual, short-visits and quits-lessons
  --battles                 fights all battles of the campaign, and prints how strong one must be to win each
  --rivals                  prints how those whom the game makes up get on in its events, for a spreadsheet
  --worth FOLDER            prints what all that is sold and won is worth to the players of the saved games there
  --listen Music            writes each sound with that in its name into the folder sounds, and prints how loud it is
  --runs                    plays the run twenty times, and prints how far one gets in the first, the fifth and the last
  --tutorials               also without a window, where a new game leaves them out
  --seed N                  the same luck each time
  --events FILE             everything that is sent to analytics, to read
  --developer               a button over the city has shortcuts: heroes, time, prepared games, a report
  --showcase                a scene with every widget and building, instead of the game
)";
}

}  // namespace dawn
