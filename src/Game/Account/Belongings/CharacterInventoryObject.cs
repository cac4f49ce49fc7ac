/*
 * Tells the shared record inventory how characters are keyed, created and refilled, and answers
 * questions by club, person or echelon slot. When a character changes, OnChanged drops the cached
 * battle values of each owned form with the same PersonalityId. They are rebuilt when next asked
 * for, and CharacterObject then comes back here for the favour ranks of those forms.
 */
namespace Zorv.Accounts;

/// <summary>The characters that the player owns. All forms of one person strengthen each other, so one change concerns them all.</summary>
public sealed class CharacterInventoryObject : RecordInventory<CharacterObject, CharacterDB>
{
    private CharacterInventoryFilter filterOption = new(null, null, null, null);

    public override CharacterInventoryFilter FilterOption => filterOption;

    /// <summary>
    /// The filter is replaced along with the base's reset, so a choice made earlier doesn't go on
    /// hiding characters.
    /// </summary>
    public override void Initialize()
    {
        base.Initialize();
        filterOption = new(null, null, null, null);
    }

    protected override long KeyOf(CharacterDB record) => record.ServerId;

    protected override CharacterObject Create(CharacterDB record) => new(record);

    protected override void Refill(CharacterObject asset, CharacterDB record) => asset.Update(record);

    /// <summary>
    /// Refreshing the changed character alone would leave its other forms with stale stats, since
    /// their battle settings include this one's favour rank.
    /// </summary>
    protected override void OnChanged(CharacterObject asset) => RefreshBattleEntitiesWithPersonalityId(asset.PersonalityId);

    public void RefreshBattleEntitiesWithPersonalityId(long personalityId)
    {
        foreach (var character in GetCharactersByPersonality(personalityId))
            character.RefreshBattleSetting();
    }

    /// <summary>
    /// Tier plays no part for characters: the level alone picks the row, here and in GetLevelExp.
    /// </summary>
    protected override bool HasLevelData(int level, int tier) => DataManager.Need<CharacterData>().HasLevelExpData(level);

    protected override long GetLevelExp(int level, int tier) => DataManager.Need<CharacterData>().GetRequiredExpToLevelUp(level);

    /// <summary>
    /// HasRow comes first because a character without a row reports the default Club and would
    /// otherwise be listed under that value.
    /// </summary>
    public IEnumerable<CharacterObject> GetCharacters(Club club) => All.Where(character => character.HasRow && character.Club == club);

    public int GetCharactersCount(Club club) => GetCharacters(club).Count();

    public IEnumerable<CharacterObject> GetCharactersByPersonality(long personalityId) =>
        All.Where(character => character.PersonalityId == personalityId);

    /// <summary>By table id; null when the player owns none of them.</summary>
    public Dictionary<long, long>? GetFavorRankInfoByPersonalityId(long personalityId)
    {
        // Made only at the first match, which is how a person of whom nothing is owned ends as
        // null and not as an empty dictionary.
        Dictionary<long, long>? ranks = null;
        foreach (var character in GetCharactersByPersonality(personalityId))
            (ranks ??= [])[character.UniqueId] = character.FavorRank;
        return ranks;
    }

    /// <summary>The character that an echelon's slot names: a negated table id is one that the stage lends.</summary>
    public CharacterObject? FindInInventoryOrGetFixedCharacter(long serverId, long fixedEchelonId, SquadType squadType)
    {
        // A positive id is an owned character, and the echelon and squad arguments are then
        // ignored.
        if (serverId > 0)
            return Find(serverId);
        // 0 names nobody, and a negative id means something only together with a fixed echelon.
        if (serverId == 0 || fixedEchelonId == 0)
            return null;
        var prescribed = ZorvAccount.Instance.FixedEchelonSetting;
        // The sign is taken off again to get the table id: a serverId of -10010 in fixed echelon 3
        // looks for 10010 among the main or support characters of echelon 3.
        return squadType == SquadType.Main ? prescribed.FindMainCharacterObject(fixedEchelonId, -serverId)
            : prescribed.FindSupportCharacterObject(fixedEchelonId, -serverId);
    }

    public IEnumerable<CharacterDB> GetCharacterDBs() => All.Select(static character => character.DB);

    public sealed class CharacterInventoryFilter(List<Rarity>? rarityList, List<int>? gradeList, List<long>? tierList,
        List<WeaponType>? weaponTypeList)
        : InventoryFilterBase(rarityList, tierList, gradeList)
    {
        public List<WeaponType>? WeaponTypeList { get; } = weaponTypeList;

        public override bool IsFilterEmpty => base.IsFilterEmpty && WeaponTypeList.IsNullOrEmpty();

        /// <summary>
        /// The base's lists are checked first, then the weapon type; anything that isn't a
        /// CharacterObject fails.
        /// </summary>
        public override bool IsShowAfterFiltering(AssetObjectBase item) =>
            base.IsShowAfterFiltering(item) && item is CharacterObject character && Allows(WeaponTypeList, character.WeaponType);
    }
}
