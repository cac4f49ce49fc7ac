/*
 * Describes one character a player owns: its growth, skill levels, player's marks and worn
 * equipment. Equipment is stored as a list whose index is the slot, and a derived slot map drops
 * the empty places. The text form and the equivalence test both read that map, while Clone passes
 * the raw list to the factory.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

[WireNamespace("Zorv.GameLogic.DBModel")]
public class CharacterDB : ParcelBase
{
    public long ServerId { get; set; }
    public long UniqueId { get; set; }
    public int StarGrade { get; set; }
    public int Level { get; set; }
    public long Exp { get; set; }
    public int FavorRank { get; set; }
    public long FavorExp { get; set; }
    public int PublicSkillLevel { get; set; }
    public int ExSkillLevel { get; set; }
    public int PassiveSkillLevel { get; set; }
    public int ExtraPassiveSkillLevel { get; set; }
    public int LeaderSkillLevel { get; set; }
    public bool IsNew { get; set; }
    public bool IsLocked { get; set; }
    public bool IsFavorite { get; set; }
    [OmitEmpty] public List<long> EquipmentServerIds { get; set; } = [];

    public override ParcelType Type => ParcelType.Character;

    /// <summary>
    /// Built anew on each read and keyed by UniqueId, not ServerId, so changes to the returned list
    /// don't reach the character.
    /// </summary>
    [JsonIgnore] public override List<ParcelInfo> ParcelInfos => [new(Type, UniqueId, 1)];

    /// <summary>Slot to the server id of what is worn there; empty slots are left out.</summary>
    [JsonIgnore]
    public Dictionary<int, long> EquipmentSlotAndDBIds
    {
        get
        {
            // A server id of 0 marks an empty slot. The list 0, 501, 0, 77 gives slot 1 with 501
            // and slot 3 with 77.
            var worn = new Dictionary<int, long>();
            for (var slot = 0; slot < EquipmentServerIds.Count; slot++)
                if (EquipmentServerIds[slot] != 0)
                    worn.Add(slot, EquipmentServerIds[slot]);
            return worn;
        }
    }

    /// <summary>
    /// Arguments go by position and many share a type, so swapping two of them would still compile;
    /// keep the order in step with the factory.
    /// </summary>
    public CharacterDB Clone() =>
        CharacterDBFactory.Create(ServerId, UniqueId, StarGrade, Level, Exp, FavorRank, FavorExp, PublicSkillLevel, ExSkillLevel,
        PassiveSkillLevel, ExtraPassiveSkillLevel, LeaderSkillLevel, IsNew, IsLocked, IsFavorite, EquipmentServerIds);

    public override string ToString() =>
        $"Parcel {Type}. [ServerId:{ServerId}/UniqueId:{UniqueId}/Level:{Level}/Exp:{Exp}/StarGrade:{StarGrade}/FavorRank:{FavorRank}/FavorExp:{FavorExp}"
        + $"/PublicSkillLevel:{PublicSkillLevel}/ExSkillLevel:{ExSkillLevel}/PassiveSkillLevel:{PassiveSkillLevel}/ExtraPassiveSkillLevel:{ExtraPassiveSkillLevel}"
        + $"/LeaderSkillLevel:{LeaderSkillLevel}/IsNew:{IsNew}/IsLocked:{IsLocked}/IsFavorite:{IsFavorite}"
        + $"/EquipmentSlotAndDBIds:({string.Join('/', EquipmentSlotAndDBIds.Select(pair => $"(slot:{pair.Key},serverId:{pair.Value})"))})]";

    /// <summary>Experience and the player's marks don't count.</summary>
    public static bool Equivalent(CharacterDB? first, CharacterDB? second)
    {
        // Also settles two nulls as equivalent; after this, a single null makes the result false.
        if (ReferenceEquals(first, second))
            return true;
        // FavorExp is compared although Exp is not. Equipment is compared through the slot map, so
        // the lists 501 and 501, 0 both count as slot 0 with 501.
        return first is not null && second is not null
            && (first.ServerId, first.UniqueId, first.StarGrade, first.Level, first.FavorRank, first.FavorExp)
                == (second.ServerId, second.UniqueId, second.StarGrade, second.Level, second.FavorRank, second.FavorExp)
            && (first.PublicSkillLevel, first.ExSkillLevel, first.PassiveSkillLevel, first.ExtraPassiveSkillLevel, first.LeaderSkillLevel)
                == (second.PublicSkillLevel, second.ExSkillLevel, second.PassiveSkillLevel, second.ExtraPassiveSkillLevel,
                    second.LeaderSkillLevel)
            && EnumerableService.AreEqual(first.EquipmentSlotAndDBIds, second.EquipmentSlotAndDBIds);
    }
}
