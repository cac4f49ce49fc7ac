/*
 * Reports to the server how far the player has read each conversation. CacheMessageGroups sends at
 * once or keeps the last position per character in syncCache, SyncMessageGroupsByCache sends the
 * kept one, and both go through SendSync.
 */
namespace Zorv.Accounts;

// Up to where the player has read. Sent when the conversation is left, so that scrolling costs no call.
public sealed partial class ChirrupInfoComponent
{
    private readonly Dictionary<long, (long MessageGroupId, long ChosenMessageId)> syncCache = [];

    public void CacheMessageGroups(long serverId, long messageGroupId, long choiceMessageId, bool syncNow, Action? refused = null)
    {
        if (serverId == 0)
            return;
        if (syncNow)
            SendSync(serverId, messageGroupId, choiceMessageId, refused);
        else
            syncCache[serverId] = (messageGroupId, choiceMessageId);
    }

    public void SyncMessageGroupsByCache(long serverId)
    {
        if (syncCache.TryGetValue(serverId, out var read))
            SendSync(serverId, read.MessageGroupId, read.ChosenMessageId);
    }

    private void SendSync(long serverId, long messageGroupId, long choiceMessageId, Action? refused = null)
    {
        var read = new ChirrupReadNetworkTask { ServerId = serverId, MessageGroupId = messageGroupId, ChoiceMessageId = choiceMessageId };
        NetworkTaskManager.Send(read, task =>
        {
            // The entry goes only when the server has answered, so after a failure the next
            // SyncMessageGroupsByCache can send it again.
            if (task.IsAnswered)
                syncCache.Remove(serverId);
            else
                refused?.Invoke();
        });
    }
}
