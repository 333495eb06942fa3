/*
 * Prints a table of what the game's offers are worth, with a row for each deal and a column for
 * each saved game. For each save PrintWorth starts a game on a copy, and AllDeals walks through
 * the assets with DealFinder to collect what is given and asked. Prices draws rates from all these
 * deals, so the list has to be complete before Judge fills the first cell. Worth is counted in
 * gems and asked for while the host of that save still runs.
 */
#include "player/course/WorthTable.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>
#include <set>

#include "engine/content/Assets.h"
#include "engine/host/Host.h"
#include "engine/text/Format.h"
#include "game/app/App.h"
#include "game/chests/Chests.h"
#include "game/drifters/Bargains.h"
#include "game/merge/Elements.h"
#include "game/ministore/Worth.h"
#include "game/offers/ChainOfOffers.h"
#include "game/quests/QuestsController.h"
#include "game/subscriptions/OneTimeSubscriptions.h"

namespace dawn {

namespace {

constexpr double Minute = 60, Day = 24 * 60 * Minute;

// Something that is given, and what is asked for it.
struct Deal {
    std::string name;
    std::vector<RewardInfo> things;
    // All of these are asked together; Judge adds them up. Alternatives are deals of their own.
    std::vector<SingleCurrencyInstance> price;
    // Zero when no money is asked.
    int cents = 0;
};

std::string Written(Currency currency, const std::string& amount) { return amount + " " + NameOf(currency); }

std::string Written(const RewardInfo& reward) {
    const std::string many = reward.amount == 1 ? "" : std::to_string(reward.amount) + " ";
    if (const auto* item = As<const Asset>(reward.item.Get())) return many + item->Name();
    if (!reward.IsCard()) return Written(reward.type, reward.DisplayedValue());
    // A card that is not settled is named by its rarity, which must be set then.
    return many + (reward.card != CardID::None ? NameOf(reward.card) : NameOf(*reward.rarity)) +
           (reward.isFullCharacter ? " himself" : "");
}

std::string Written(const Deal& deal) {
    std::string all;
    for (const RewardInfo& thing : deal.things) all += (all.empty() ? "" : " + ") + Written(thing);
    for (const auto& price : deal.price) all += " for " + Written(price.type, price.amount.ToString());
    // 499 cents are written as $4.99.
    if (deal.cents) all += Format(" for ${0:0.00}", deal.cents / 100.0);
    return all;
}

// Looks through the fields of an asset for what it gives, and in the same record for a price.
class DealFinder {
public:
    std::vector<Deal> found;

    void LookAt(const std::string& name, const FieldType& type, void* value) {
        // Types are told apart by the address of their description. This has to come before the
        // switch, which would go by the kind alone and take the prices apart field by field.
        if (&type == &FieldTypeOf<ChestPrices>()) return AddChest(name, *static_cast<const ChestPrices*>(value));
        switch (type.kind) {
            case FieldKind::Record: return LookAtFields(name, [&](Fields& fields) { type.describe(value, fields); });
            case FieldKind::Object:
                // An object that is not set has no fields and is passed over.
                if (Object* object = type.getObject(value))
                    LookAtFields(name, [&](Fields& fields) { object->Describe(fields); });
                return;
            case FieldKind::List:
            case FieldKind::Map:
            case FieldKind::Optional:
                // Elements of lists and maps get their index into the name, such as "rewards[2]",
                // while the content of an optional keeps the name of its field.
                for (size_t i = 0, count = type.count(value); i < count; ++i)
                    LookAt(type.kind == FieldKind::Optional ? name : Format("{0}[{1}]", name, i), *type.element,
                           type.at(value, i));
                return;
            default: return;
        }
    }

private:
    void AddChest(const std::string& name, const ChestPrices& prices) {
        for (const auto& [amount, list] : {std::pair(1, prices.x1PriceList), std::pair(5, prices.x5PriceList)}) {
            // Each price is another way to buy the same chests, so each makes its own deal: two
            // prices for one chest and one for five give three deals.
            for (const SingleCurrencyInstance& price : list) {
                RewardInfo chests;
                chests.item = prices.chest;
                chests.amount = amount;
                found.push_back({Format("{0}.x{1}.{2}", name, amount, price.type), {chests}, {price}});
            }
        }
    }

    template <class Describe>
    void LookAtFields(const std::string& name, Describe describe) {
        Deal terms;
        // Held back until all fields are seen, for the price may stand after the things in the
        // record. Then each field that gives something becomes a deal at the full price: `reward`
        // and `bonus` beside a `cost` of 50 make two deals for 50 gems each.
        std::vector<std::pair<std::string, std::vector<RewardInfo>>> things;
        EachField look([&](const Field& field) {
            const std::string path = name + "." + std::string(field.name);
            if (field.name == "requirement" || AddPrice(field, terms)) return;  // nobody pays what he only has to earn
            std::vector<RewardInfo> here;
            // What is no reward is searched further down. Deals found there have only the prices
            // of their own record, not those of this one.
            if (!IsThing(field.type, field.value, here)) return LookAt(path, field.type, field.value);
            // An empty list of rewards is still a reward, so it is neither a deal nor searched
            // further.
            if (!here.empty()) things.emplace_back(path, std::move(here));
        });
        describe(look);
        for (auto& [path, given] : things) {
            terms.name = path;
            terms.things = std::move(given);
            found.push_back(terms);
        }
    }

    // Rewards in any form, also when there is none now.
    static bool IsThing(const FieldType& type, void* value, std::vector<RewardInfo>& things) {
        // A list of other things gives false here, and LookAt then goes through its elements one
        // by one.
        if (type.kind == FieldKind::List || type.kind == FieldKind::Optional) {
            if (type.element != &FieldTypeOf<RewardInfo>() && type.element != &FieldTypeOf<ManagedCurrencyInfo>())
                return false;
            for (size_t i = 0, count = type.count(value); i < count; ++i)
                IsThing(*type.element, type.at(value, i), things);
            return true;
        }
        if (&type == &FieldTypeOf<ManagedCurrencyInfo>())
            things.emplace_back(*static_cast<const ManagedCurrencyInfo*>(value));
        else if (&type == &FieldTypeOf<RewardInfo>()) things.push_back(*static_cast<const RewardInfo*>(value));
        else if (type.kind == FieldKind::Object) {
            if (const auto* reward = As<ExchangerReward>(type.getObject(value)))
                things.push_back(reward->CreateReward());
            else if (const auto* bargain = As<BargainReward>(type.getObject(value))) {
                const auto result = bargain->IsRelative() ? std::nullopt : bargain->GetRewardResult(nullptr);
                // True without adding anything: it is a reward, though its content can't be told
                // now, and its fields should not be searched.
                if (!result) return true;
                things.push_back(*result);
            } else return false;
        } else return false;
        // Whoever gets here has just added one thing, so back() exists and is that one.
        const RewardInfo& last = things.back();
        // At most one of this currency, not timed, is taken for a field that nobody filled in.
        if (last.HasCurrency(Currency::CenterResource1) && !last.IsTimed() && last.amount <= 1)
            things.pop_back();  // unset
        return true;
    }

    // True means that the field is a price, so the caller neither takes it for a reward nor looks
    // into it. That holds also for a bargain whose price can't be told now; it adds nothing to the
    // terms.
    static bool AddPrice(const Field& field, Deal& terms) {
        const FieldType& type = field.type;
        if (&type == &FieldTypeOf<SingleCurrencyInstance>()) {
            terms.price.push_back(*static_cast<const SingleCurrencyInstance*>(field.value));
        } else if (&type == &FieldTypeOf<std::vector<ElementInfoConfig>>()) {
            int parts = 0;  // two of a grade make one of the next
            // Elements of grades 1 and 3 make 2 + 8 = 10 parts.
            for (const auto& element : *static_cast<const std::vector<ElementInfoConfig>*>(field.value))
                parts += 1 << element.grade;
            terms.price.emplace_back(Currency::MergeTwoItem, parts);
        } else if (type.kind == FieldKind::Whole && type.getWhole(field.value) > 0) {
            const auto amount = static_cast<int>(type.getWhole(field.value));
            // For a plain number the name of the field decides the currency; numbers with other
            // names are no price.
            if (field.name == "segmentationPrice") terms.cents = amount;
            else if (field.name == "cost") terms.price.emplace_back(Currency::Gems, amount);
            else if (field.name == "amountRequired") terms.price.emplace_back(Currency::ArenaTickets, amount);
            else return false;
        } else if (type.kind == FieldKind::Object) {
            Object* price = type.getObject(field.value);
            if (const auto* paid = As<CurrencyPrice>(price)) terms.price.push_back(paid->price);
            else if (const auto* bought = As<InAppPrice>(price))
                terms.cents = bought->purchaseConfig->segmentationPrice;
            else if (const auto* bargain = As<BargainPrice>(price)) {
                const auto result = bargain->IsRelative() ? std::nullopt : bargain->GetPriceResult(nullptr);
                if (result) terms.price.push_back(*result);
            } else return false;
        } else return false;
        return true;
    }
};

// What the stores of the city don't sell costs what others ask for it, such as an event for chips. What nobody sells,
// such as tickets of the arena, is worth what it usually brings.
class Prices {
public:
    // Finds rates for currencies that WorthInGems values at nothing. `sold` holds gems asked for
    // one unit, `taken` the worth of the things that one unit brings.
    explicit Prices(const std::vector<Deal>& deals) {
        std::map<Currency, std::vector<double>> sold, taken;
        for (const Deal& deal : deals) {
            // With several prices the cost could not be laid on one currency.
            if (deal.price.size() != 1 || deal.price[0].amount <= 0) continue;
            const double cost = WorthInGems(deal.price[0]), worth = WorthInGems(deal.things);
            // Things worth 200 gems for 10 tickets make 20 a ticket.
            if (cost == 0 && worth > 0) taken[deal.price[0].type].push_back(worth / deal.price[0].amount.AsFloat());
            const bool isAlone = deal.things.size() == 1 && deal.things[0].IsCurrency() && !deal.things[0].IsTimed();
            // Only a single plain currency of unknown worth, for a price of known worth, tells a
            // rate: 50 chips for 100 gems make 2 a chip.
            if (cost == 0 || worth > 0 || !isAlone) continue;
            const SingleCurrencyInstance thing = deal.things[0].GetValue();
            sold[thing.type].push_back(cost / thing.amount.AsFloat());
        }
        // `sold` comes first and try_emplace keeps what is there, so a rate from selling wins over
        // one from spending.
        for (auto* rates : {&sold, &taken}) {
            for (auto& [currency, all] : *rates) {
                std::ranges::sort(all);
                // The middle of the sorted rates, so one odd offer doesn't set it; of four rates
                // it is the third.
                usual.try_emplace(currency, all[all.size() / 2]);
            }
        }
    }
    double Of(const SingleCurrencyInstance& price) const {
        const double worth = WorthInGems(price);
        const auto found = usual.find(price.type);
        // A known worth goes before a derived rate. With neither the result is zero.
        return worth > 0 || found == usual.end() ? worth : price.amount.AsFloat() * found->second;
    }
    double Of(const std::vector<RewardInfo>& things) const {
        double all = 0;
        for (const RewardInfo& thing : things) {
            const double worth = WorthInGems(thing);
            // The derived rates are for plain amounts of currency; timed ones, cards and items
            // keep what WorthInGems says, even if it is zero.
            all += worth > 0 || !thing.IsCurrency() || thing.IsTimed() ? worth : Of(thing.GetValue());
        }
        return all;
    }

private:
    std::map<Currency, double> usual;
};

// "12", "12/40" for what costs 40; and with a mark what nobody should take.
std::string Judge(const Deal& deal, const Prices& prices) {
    // Money is turned into gems first, so it can be added to the other prices.
    double cost = GemsForMoney(deal.cents);
    for (const auto& price : deal.price) cost += prices.Of(price);
    const double worth = prices.Of(deal.things),
                 minute = WorthInGems(ManagedCurrencyInfo::Timed(Currency::CenterResource1, 1, 0));
    // Without a worth there is nothing to compare, so the cost is left out too.
    if (worth == 0) return "?";
    std::string text = Format(worth < 10 ? "{0:0.0}" : "{0:0}", worth);
    if (cost > 0) text += Format(cost < 10 ? "/{0:0.0}" : "/{0:0}", cost);
    // A cost of 40 against a worth of 12 is above 1.5 * 12 = 18 and gets the mark, a cost of 18
    // does not. What is worth less than `minute` is marked even when it is free.
    return text + (cost > 1.5 * worth || worth < minute ? "!" : "");
}

// What a city's quests pay is worth something when they are done, long before or after the others.
std::set<const Asset*> QuestsOfOtherTimes() {
    std::set<const Asset*> all;
    for (const EntityBuilder* city : Assets::Get().FindAll<EntityBuilder>()) {
        const auto* settings = city->GetComponent<QuestsSettings>();
        if (!settings) continue;
        for (const auto& quest : settings->quests) all.insert(quest.Get());
        for (const auto& list : settings->lists) {
            for (const auto& quest : list->quests) all.insert(quest.Get());
        }
    }
    // Used as a loop: the answer is false each time, so the search goes on through the quests.
    // Those that the city has now are taken out of the set and stay in the table.
    QuestsController::Current()->Quests().GetQuest([&](const Quest& quest) {
        all.erase(&quest.Info());
        return false;
    });
    return all;
}

std::vector<Deal> AllDeals() {
    DealFinder finder;
    const std::set<const Asset*> others = QuestsOfOtherTimes();
    for (Asset* asset : Assets::Get().FindAll<Asset>()) {
        if (others.contains(asset)) continue;
        // Deals from here on belong to this asset; the loop below puts its file before their
        // names.
        const size_t before = finder.found.size();
        // Cast to Object before it becomes a void pointer, for it is read back as exactly that
        // type.
        finder.LookAt(asset->Name(), FieldTypeOf<Object>(), static_cast<Object*>(asset));
        if (const auto* days = As<OneTimeSubscriptionConfig>(asset)) {  // most of it comes day by day
            // The fields of the asset itself are added after those of nested records, so back() is
            // the last of its own, provided that one of them gives something.
            for (const RewardInfo& gift : days->GiftsOf(days->durationInDays))
                finder.found.back().things.push_back(gift);
        }
        const std::string file = Assets::Get().FileOf(asset->Name());
        // PrintWorth finds the row of a deal by this name, so it has to be the same in each save.
        for (size_t i = before; i < finder.found.size(); ++i) finder.found[i].name = file + " " + finder.found[i].name;
    }
    return finder.found;
}

// Fills up to twelve characters: "5" gets eleven blanks. A text of twelve or more still gets one,
// so that cells never touch, but pushes the rest of its row to the right.
std::string Column(const std::string& text) { return std::string(12 - std::min<size_t>(11, text.size()), ' ') + text; }

// How long after the first day's noon that game goes on.
double SecondsIn(const std::string& name) {
    double number = 0;
    char unit = 's';
    // "after-8d.sve" gives 8 and 'd', which is 691200 seconds. Another name leaves the number at
    // zero, and PrintWorth passes the file over.
    std::sscanf(name.c_str(), "after-%lf%c", &number, &unit);
    return number * (unit == 'd' ? Day : 1);
}

}  // namespace

void PrintWorth(const std::string& folder) {
    std::vector<std::pair<double, std::string>> saves;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        const double after = SecondsIn(file.path().filename());
        if (after > 0) saves.emplace_back(after, file.path());
    }
    if (saves.empty()) throw Error("There are no saved games such as after-8d.sve in " + folder);
    // Sorted by time and not by name, where after-10d would come before after-8d.
    std::ranges::sort(saves);
    // The heading, and at the same time the measure of how wide the columns are so far.
    std::string days;
    struct Row {
        std::string columns, about;
    };
    OrderedMap<std::string, Row> rows;
    for (const auto& [after, save] : saves) {
        std::string data = std::filesystem::temp_directory_path() / "dawn-worth-XXXXXX";
        // mkdtemp puts the real name in the place of the X's, so `data` is the folder from here
        // on. The game plays on a copy in it and leaves the given save as it was.
        if (!mkdtemp(data.data())) throw Error("There is no room for temporary files in " + data);
        std::filesystem::create_directories(data + "/Saves");
        std::filesystem::copy_file(save, data + "/Saves/autosave.sve");
        {
            Host host({.dataFolder = data, .seed = 1});
            // Before the game starts, so that it finds the clock at the age of its save.
            host.Sleep(after);
            App::Initialize({.skipTutorials = true});
            host.Pass(20);
            const std::vector<Deal> deals = AllDeals();
            const Prices prices(deals);
            for (const Deal& deal : deals) {
                Row& row = rows[deal.name];
                // A deal that first turns up in the third save gets 24 blanks for the two columns
                // it missed.
                row.columns.resize(days.size(), ' ');  // traders may have had nothing to offer
                row.columns += Column(Judge(deal, prices));
                // Written anew for each save, so the text shows the deal as it was in the last
                // save that had it.
                row.about = "  " + deal.name + ": " + Written(deal);
            }
            // Only after the rows, which need the width without this column for their blanks.
            days += Column(Format("day {0:0}", after / Day));
        }
        // The block above has ended the host, so nothing uses the folder any more.
        std::filesystem::remove_all(data);
    }
    std::puts(days.c_str());
    for (auto& [name, row] : rows) {
        // Deals that the last saves didn't have are filled up too, so the texts stand below each
        // other.
        row.columns.resize(days.size(), ' ');
        std::puts((row.columns + row.about).c_str());
    }
}

}  // namespace dawn
