namespace Zorv.Network;

/// <summary>Nothing more is shown of what these students think of the player.</summary>
public sealed class CloseFavorDirectingMessage(List<long> serverIds, float delay) : BaseMessage
{
    public List<long> ServerIds { get; } = serverIds;

    /// <summary>Seconds.</summary>
    public float Delay { get; } = delay;
}

internal static class FavorGrowth
{
    /// <summary>A student that likes the player more says so; otherwise the screen that waits for her goes on.</summary>
    public static void Show(long characterServerId, bool hasRisen)
    {
        if (hasRisen)
            UIManager.Instance.OpenAsync<UIFavorGrowthDirecting>(screen => screen.SetData(characterServerId), refused: Close);
        else
            Close();

        void Close() => MessagingSystem.Instance.TriggerMessage(new CloseFavorDirectingMessage([characterServerId], 0));
    }
}
