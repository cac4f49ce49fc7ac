/*
 * Builds up to two item parcels from a character row when it is constructed and hands out those
 * that exist, secret stones before character pieces.
 */
namespace Zorv.Data;

/// <summary>What a recruited student gives when the account already has her.</summary>
public class CharacterDuplicateRewardData(CharacterExcel row)
{
    public long UniqueId { get; set; } = row.Id;
    public ParcelInfo? SecretStoneParcelInfo { get; set; } = Parcel(row.SecretStoneItemId, row.SecretStoneItemAmount);
    public ParcelInfo? CharacterPieceParcelInfo { get; set; } = Parcel(row.CharacterPieceItemId, row.CharacterPieceItemAmount);

    public IEnumerable<ParcelInfo> DuplicateRewards
    {
        get
        {
            if (SecretStoneParcelInfo != null)
                yield return SecretStoneParcelInfo;
            if (CharacterPieceParcelInfo != null)
                yield return CharacterPieceParcelInfo;
        }
    }

    /// <summary>
    /// An id of 0 or an amount below 1 means no reward: id 5 with amount 0 gives null, which
    /// DuplicateRewards leaves out.
    /// </summary>
    private static ParcelInfo? Parcel(long id, int amount) => id != 0 && amount > 0 ? new ParcelInfo(ParcelType.Item, id, amount) : null;
}
