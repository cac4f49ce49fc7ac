namespace Zorv.Accounts;

// Up to where the player has read. Sent when the conversation is left, so that scrolling costs no call.
public sealed partial class ChirrupInfoComponent
{
    private readonly Dictionary<long, (long MessageGroupId, long ChosenMessageId)> syncCache = [];

    public void CacheMessageGroups(long serverId, long messageGroupId, long choiceMessageId, bool syncNow)
    {
        if (serverId == 0)
            return;
        if (syncNow)
            SendSync(serverId, messageGroupId, choiceMessageId);
        else
            syncCache[serverId] = (messageGroupId, choiceMessageId);
    }

    public void SyncMessageGroupsByCache(long serverId)
    {
        if (syncCache.TryGetValue(serverId, out var read))
            SendSync(serverId, read.MessageGroupId, read.ChosenMessageId);
    }

    private void SendSync(long serverId, long messageGroupId, long choiceMessageId)
    {
        var task = new ChirrupReadNetworkTask { ServerId = serverId, MessageGroupId = messageGroupId, ChoiceMessageId = choiceMessageId };
        NetworkTaskManager.Request(task, state =>
        {
            if (state == TaskState.Success)
                syncCache.Remove(serverId);
        });
    }
}
