namespace Zorv.Rules;

/// <summary>The id of a borrowed character: the lender's shard in the top four bits. Shards 8 to 15 read back as negative.</summary>
public static class ClanAssistService
{
    private const int ShardShift = 60;

    public static long EncodeAssistCharacterDBId(long shardId, long characterDBId) => (shardId << ShardShift) | characterDBId;

    public static long DecodeShardIdFromAssistCharacterDBId(long assistCharacterDBId) => assistCharacterDBId >> ShardShift;

    public static long DecodeCharacterDBIdFromAssistCharacterDBId(long assistCharacterDBId) =>
        assistCharacterDBId & ((1L << ShardShift) - 1);
}
