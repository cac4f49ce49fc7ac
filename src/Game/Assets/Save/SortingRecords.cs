/*
 * Keeps the sort rule, sort order and filters last chosen for the game's long lists, one
 * ClientSaveData record per list or screen. Most records give their fields starting values and
 * repeat the same choice in SetDefaultData, so a new default has to be written in both places.
 * Lists that share a default derive from a small abstract base and add nothing of their own. The
 * shop and trophy records also override Validate, which compares the stored choice with the game's
 * current categories or trophy groups.
 */
namespace Zorv.Assets;

// How each long list was last sorted and filtered.

public enum SortingRule
{
    /// <summary>
    /// No member has an explicit number, so its position is its value: StarGrade is 0, Rarity 1,
    /// Level 2. A member put in the middle shifts those after it, and a choice kept as a number
    /// would then mean another rule. Add new rules at the end.
    /// </summary>
    StarGrade, Rarity, Level, FavorLevel, School, Name, ExSkillLevel, StreetBattleAdaptation, OutdoorBattleAdaptation,
    IndoorBattleAdaptation, ArmorType, WeaponType, GetTime,
    AttackPower, DefensePower, MaxHP, AttackRange, UniqueId, Count, ComfortBonus, SetGroudpId, BulletType, ExpirationTime, EventItem,
    EventToken1, EventToken2, EventToken3,
    EventToken4, EventToken5, TacticRole, SkillLevel, Interaction, DisplayOrder, BirthDay, Favorite, ConquestStep, ConquestBaseLevel,
    ConquestTileId, EventArchive_Default,
    EventArchive_Name, EventArchive_Incomplete,
}

/// <summary>
/// Ascending is 0, so an order field without an initializer starts out ascending.
/// </summary>
public enum SortingOrder { Ascending, Descending }

public enum ChatSortingRule { DateTime, Unread, Name }

public enum FriendSortingRule { AccountLevel, LastConnectTime }

/// <summary>
/// All is the sum of the six bits, 1 + 2 + 4 + 8 + 16 + 32 = 63. A new kind would take 64 and raise
/// All to 127.
/// </summary>
[Flags]
public enum ItemFilter { None = 0, SecretStone = 1, Coin = 2, Material = 4, Consumable = 8, Favor = 16, Collectible = 32, All = 63 }

public enum EquipmentFilter { All }

/// <summary>
/// The bits are not those of ItemFilter: SecretStone is 16 here and 1 there. Convert between the
/// two by name, never by casting. All is again the sum of the bits, 255.
/// </summary>
[Flags]
public enum CraftFilter
{
    None = 0, Equipment = 1, Furniture = 2, Decoration = 4, Interior = 8, SecretStone = 16, Coin = 32, Material = 64,
    Favor = 128, All = 255
}

/// <summary>
/// All is 1 + 2 + 4 + 8 + 16 = 31 and must grow with each new category.
/// </summary>
[Flags]
public enum ShiftingCraftRecipeFilter
{
    None = 0,
    ShiftingCraftCategory_CommonMaterial = 1,
    ShiftingCraftCategory_CDItem = 2,
    ShiftingCraftCategory_BookItem = 4,
    ShiftingCraftCategory_Furniture = 8,
    ShiftingCraftCategory_FavorItem = 16,
    All = 31,
}

/// <summary>
/// The values combine as bits, Resource1 | Resource2 = 3 = All. There is no member for 0, so
/// ShopFilterSaveData writes All explicitly instead of relying on the default value.
/// </summary>
public enum ShopFilter { Resource1 = 1, Resource2 = 2, All = 3 }

public sealed class CharacterCollectionSortingSaveData : ClientSaveData
{
    public SortingRule SortingRule = SortingRule.Level;
    public SortingOrder SortingOrder = SortingOrder.Descending;
    public SquadType SquadType;

    public override void SetDefaultData()
    {
        SortingRule = SortingRule.Level;
        SortingOrder = SortingOrder.Descending;
        SquadType = SquadType.None;
    }
}

/// <summary>
/// The derived records add no members, so a change of default here reaches all of them.
/// </summary>
public abstract class CharacterSortingSaveData : ClientSaveData
{
    public SortingRule SortingRule = SortingRule.Level;
    public SortingOrder SortingOrder = SortingOrder.Descending;

    /// <summary>
    /// The fields bear the names of their enums. On the left the names mean the fields, and on the
    /// right SortingRule.Level resolves to the enum member.
    /// </summary>
    public override void SetDefaultData() => (SortingRule, SortingOrder) = (SortingRule.Level, SortingOrder.Descending);
}

public sealed class CharacterEchelonSortingSaveData : CharacterSortingSaveData;

public sealed class CharacterEchelonEventSortingSaveData : CharacterSortingSaveData;

public sealed class ClanAssistSettingSortingSaveData : CharacterSortingSaveData;

public sealed class EquipmentSortingSaveData : ClientSaveData
{
    public SortingRule SortingRule = SortingRule.UniqueId;
    /// <summary>
    /// Left at 0, which is Ascending, the same value SetDefaultData assigns.
    /// </summary>
    public SortingOrder SortingOrder;
    public EquipmentFilter EquipmentFilter;

    public override void SetDefaultData()
    {
        SortingRule = SortingRule.UniqueId;
        SortingOrder = SortingOrder.Ascending;
        EquipmentFilter = EquipmentFilter.All;
    }
}

public sealed class ItemInventorySortingSaveData1 : ClientSaveData
{
    public SortingRule SortingRule = SortingRule.UniqueId;
    public SortingOrder SortingOrder;
    /// <summary>
    /// Starts as None, with no bit set, and SetDefaultData returns to None rather than All.
    /// </summary>
    public ItemFilter ItemFilter;

    public override void SetDefaultData()
    {
        SortingRule = SortingRule.UniqueId;
        SortingOrder = SortingOrder.Ascending;
        ItemFilter = ItemFilter.None;
    }
}

public sealed class FurnitureSortingSaveData : ClientSaveData
{
    public SortingRule SortingRule = SortingRule.ComfortBonus;
    public SortingOrder SortingOrder = SortingOrder.Descending;

    public override void SetDefaultData() => (SortingRule, SortingOrder) = (SortingRule.ComfortBonus, SortingOrder.Descending);
}

public sealed class AcademyMessangerSortingSaveData : ClientSaveData
{
    /// <summary>
    /// Students and chats are two lists with separate rules and orders: students by name ascending,
    /// chats by DateTime descending.
    /// </summary>
    public SortingRule StudentSortingRule = SortingRule.Name;
    public ChatSortingRule ChatSortingRule;
    public SortingOrder StudentSortingOrder;
    public SortingOrder ChatSortingOrder = SortingOrder.Descending;

    public override void SetDefaultData()
    {
        StudentSortingRule = SortingRule.Name;
        ChatSortingRule = ChatSortingRule.DateTime;
        StudentSortingOrder = SortingOrder.Ascending;
        ChatSortingOrder = SortingOrder.Descending;
    }
}

/// <summary>
/// Shared by the crafting material lists. Unlike the equipment and item records, which also sort by
/// UniqueId, it starts descending.
/// </summary>
public abstract class MaterialSortingSaveData : ClientSaveData
{
    public SortingRule SortingRule = SortingRule.UniqueId;
    public SortingOrder SortingOrder = SortingOrder.Descending;
    public CraftFilter CraftFilter;

    public override void SetDefaultData()
    {
        SortingRule = SortingRule.UniqueId;
        SortingOrder = SortingOrder.Descending;
        CraftFilter = CraftFilter.None;
    }
}

public sealed class CraftSortingSaveData1 : MaterialSortingSaveData;

public sealed class ShiftingCraftSortingSaveData1 : MaterialSortingSaveData;

public sealed class ShiftingCraftRecipeSortingSaveData1 : ClientSaveData
{
    public SortingRule SortingRule = SortingRule.DisplayOrder;
    public SortingOrder SortingOrder = SortingOrder.Descending;
    public ShiftingCraftRecipeFilter RecipeFilter;

    public override void SetDefaultData()
    {
        SortingRule = SortingRule.DisplayOrder;
        SortingOrder = SortingOrder.Descending;
        RecipeFilter = ShiftingCraftRecipeFilter.None;
    }
}

public abstract class StudentListSortingSaveData : ClientSaveData
{
    public SortingRule StudentSortingRule = SortingRule.Name;
    public SortingOrder StudentSortingOrder;

    public override void SetDefaultData() => (StudentSortingRule, StudentSortingOrder) = (SortingRule.Name, SortingOrder.Ascending);
}

public sealed class CafeStudentInviteSortingSaveData : StudentListSortingSaveData;

public sealed class EventMeetupSortingSaveData : StudentListSortingSaveData;

public sealed class FriendSortingSaveData : ClientSaveData
{
    /// <summary>
    /// Named SortingRule but typed FriendSortingRule, so the general sorting rules do not fit here.
    /// It starts at 0, AccountLevel.
    /// </summary>
    public FriendSortingRule SortingRule;
    public SortingOrder SortingOrder = SortingOrder.Descending;

    public override void SetDefaultData() => (SortingRule, SortingOrder) = (FriendSortingRule.AccountLevel, SortingOrder.Descending);
}

public sealed class GuideMissionArchiveSaveData : ClientSaveData
{
    public SortingRule SortingRule = SortingRule.EventArchive_Default;
    public SortingOrder SortingOrder;

    public override void SetDefaultData() => (SortingRule, SortingOrder) = (SortingRule.EventArchive_Default, SortingOrder.Ascending);
}

/// <summary>Which characters the collection shows. What was never chosen is null.</summary>
public sealed class CharacterCollectionFilterSaveData : ClientSaveData
{
    /// <summary>
    /// Each field is an independent choice and starts as null, so readers must handle null in each.
    /// The record overrides neither SetDefaultData nor Validate, which leaves both to the base
    /// class.
    /// </summary>
    public FilterChoice<School>? Schools;
    public FilterChoice<ArmorType>? ArmorTypes;
    public FilterChoice<BulletType>? BulletTypes;
    public FilterChoice<TacticRole>? TacticRoles;
    public FilterChoice<TacticRange>? TacticRanges;
    public FilterChoice<WeaponType>? WeaponTypes;
    public FilterChoice<long>? CharacterStarGrades;
    public FilterChoice<long>? CharacterWeaponStarGrades;
    public FilterChoice<bool>? Favorites;
}

public sealed class ShopFilterSaveData : ClientSaveData
{
    /// <summary>
    /// Starts empty and gets its entries from SetDefaultData. An empty table fails Validate as soon
    /// as there is one shop category.
    /// </summary>
    public Dictionary<ShopCategoryType, ShopFilter>? Filter = [];

    /// <summary>
    /// Each category needs a key, so a table saved before a category was added fails. Surplus keys
    /// do no harm, and the filter values themselves are not looked at.
    /// </summary>
    public override bool Validate() => Filter != null && Enum.GetValues<ShopCategoryType>().All(Filter.ContainsKey);

    /// <summary>
    /// ToDictionary throws on a repeated key, so no two members of ShopCategoryType may share a
    /// number.
    /// </summary>
    public override void SetDefaultData() =>
        Filter = Enum.GetValues<ShopCategoryType>().ToDictionary(static category => category, static _ => ShopFilter.All);
}

public sealed class RaidTrophyFilterSaveData1 : ClientSaveData
{
    /// <summary>None chosen is no restriction.</summary>
    public HashSet<long>? GroupIds;
    /// <summary>
    /// False on a new object but true after SetDefaultData, so IsDefault only holds once the
    /// defaults have been set.
    /// </summary>
    public bool IncludeNotOwned;

    /// <summary>
    /// Compares the number of ids only, not the ids themselves. With 5 trophy groups, 5 chosen ids
    /// pass and 6 fail. When CafeData is not available the limit is 0, and only an empty set
    /// passes.
    /// </summary>
    public override bool Validate() =>
        GroupIds != null && GroupIds.Count <= (DataManager.Get<CafeData>()?.TrophyCollectionGroupIds.Count() ?? 0);

    public override void SetDefaultData() => (GroupIds, IncludeNotOwned) = ([], true);

    public bool IsDefault() => IncludeNotOwned && IsDefaultGroup();

    /// <summary>
    /// The pattern does not match null, so a null set and an empty one both count as no group
    /// chosen.
    /// </summary>
    public bool IsDefaultGroup() => GroupIds is not { Count: > 0 };

    /// <summary>
    /// Resets the groups alone and leaves IncludeNotOwned as it is. It assigns a new set, so a set
    /// handed out earlier keeps its contents.
    /// </summary>
    public void SetDefaultGroups() => GroupIds = [];
}
