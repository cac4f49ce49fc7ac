/*
 * Defines the message pairs for listing characters and for growing them through transcendence,
 * experience, favor, skills, weapons and favorites. The classes only hold data: a request names
 * its target and what to spend where that applies, and the response carries the resulting records.
 * Both halves of a pair return the same Protocol member, so that value identifies the operation
 * and not the direction. Reference-typed properties stay null until something fills them, while
 * ids and levels start at 0.
 */
namespace Zorv.Network;

public class CharacterListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Character_List;
}

public class CharacterListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Character_List;
    public List<CharacterDB>? CharacterDBs { get; set; }
    /// <summary>
    /// Same record type as CharacterDBs but a separate list, so a lookup that searches only one of
    /// them misses characters held in the other.
    /// </summary>
    public List<CharacterDB>? TSSCharacterDBs { get; set; }
    public List<WeaponDB>? WeaponDBs { get; set; }
}

public class CharacterTranscendenceRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Character_Transcendence;
    public long TargetCharacterServerId { get; set; }
}

public class CharacterTranscendenceResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Character_Transcendence;
    public CharacterDB? CharacterDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CharacterExpGrowthRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Character_ExpGrowth;
    public long TargetCharacterServerId { get; set; }
    public ConsumeRequestDB? ConsumeRequestDB { get; set; }
}

public class CharacterExpGrowthResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Character_ExpGrowth;
    public CharacterDB? CharacterDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
}

public class CharacterFavorGrowthRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Character_FavorGrowth;
    /// <summary>
    /// Named DBId here and in the skill request, but ServerId in the other targeted requests. A
    /// serializer that binds by property name sees different keys, so unifying the names changes
    /// the message.
    /// </summary>
    public long TargetCharacterDBId { get; set; }
    /// <summary>
    /// Pairs an item DB id with an amount, so {501: 3} asks to spend three from item record 501. A
    /// key can occur only once, so amounts for the same record must be summed first.
    /// </summary>
    public Dictionary<long, int>? ConsumeItemDBIdsAndCounts { get; set; }
}

public class CharacterFavorGrowthResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Character_FavorGrowth;
    public CharacterDB? CharacterDB { get; set; }
    public List<ItemDB>? ConsumeStackableItemDBResult { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CharacterSkillLevelUpdateRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Character_UpdateSkillLevel;
    public long TargetCharacterDBId { get; set; }
    public SkillSlot SkillSlot { get; set; }
    /// <summary>
    /// Goes with the single SkillSlot above, so raising two slots takes two requests.
    /// </summary>
    public int Level { get; set; }
}

public class CharacterSkillLevelUpdateResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Character_UpdateSkillLevel;
    public CharacterDB? CharacterDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CharacterUnlockWeaponRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Character_UnlockWeapon;
    public long TargetCharacterServerId { get; set; }
}

public class CharacterUnlockWeaponResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Character_UnlockWeapon;
    public WeaponDB? WeaponDB { get; set; }
}

public class CharacterWeaponExpGrowthRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Character_WeaponExpGrowth;
    public long TargetCharacterServerId { get; set; }
    /// <summary>
    /// Keyed by unique id with long counts, unlike the DB-id map with int counts used for favor
    /// growth, so the two maps are not interchangeable.
    /// </summary>
    public Dictionary<long, long>? ConsumeUniqueIdAndCounts { get; set; }
}

public class CharacterWeaponExpGrowthResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Character_WeaponExpGrowth;
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CharacterWeaponTranscendenceRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Character_WeaponTranscendence;
    public long TargetCharacterServerId { get; set; }
}

public class CharacterWeaponTranscendenceResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Character_WeaponTranscendence;
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CharacterSetFavoritesRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Character_SetFavorites;
    /// <summary>
    /// Holds the wanted state per character: {10: true, 11: false} turns 10 on and 11 off in one
    /// message, and an id left out carries no instruction.
    /// </summary>
    public Dictionary<long, bool>? ActivateByServerIds { get; set; }
}

public class CharacterSetFavoritesResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Character_SetFavorites;
    public List<CharacterDB>? CharacterDBs { get; set; }
}
