using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// Tells old lines of the chat from new ones. The server announces how many old ones follow; whatever was said after the question is new,
/// and what doesn't come in time is missing.
/// </summary>
public sealed class ClanChatHistory
{
    private const float Patience = 5;

    /// <summary>Another clock's line may have taken the place of an old one in the count.</summary>
    private const float Grace = 0.2f;

    private readonly List<IrcMessage> batch = [];
    private int expected;
    private DateTime askedAt;
    private float end;

    /// <summary>Something that was said just now.</summary>
    public event Action<IrcMessage>? Live;

    /// <summary>Older lines, the newest first.</summary>
    public event Action<List<IrcMessage>>? Old;

    /// <summary>The chat's first line has been shown.</summary>
    public bool IsComplete { get; private set; }

    /// <summary>One question at a time, or the same lines come twice.</summary>
    public bool IsAsking { get; private set; }

    public void Ask(int held)
    {
        if (IsAsking || IsComplete || !GameSessionManager.Instance.RequestChatLog(held))
            return;
        Begin();
    }

    private void Begin()
    {
        IsAsking = true;
        askedAt = ServerClock.Now;
        end = Time.UnscaledNow + Patience;
    }

    public void Take(IrcMessage message)
    {
        if (message.MessageType == IrcMessageType.HistoryCount)
        {
            // The first page comes without a question.
            if (!IsAsking)
                Begin();
            expected = int.TryParse(string.Concat(message.Text.Where(char.IsAsciiDigit)), NumberStyles.None, CultureInfo.InvariantCulture,
                out var count) ? count : 0;
            IsComplete = expected == 0;
            if (IsComplete)
                Finish();
            return;
        }
        if (!IsAsking || message.IsSaidHere || message.ClientSendTime > askedAt)
        {
            Live?.Invoke(message);
            return;
        }
        batch.Add(message);
        if (--expected == 0)
            end = Time.UnscaledNow + Grace;
    }

    public void Update()
    {
        if (IsAsking && Time.UnscaledNow > end)
            Finish();
    }

    private void Finish()
    {
        IsAsking = false;
        expected = 0;
        // The lines come in their order, and some were said at one moment.
        List<IrcMessage> lines = [.. batch.AsEnumerable().Reverse().OrderByDescending(static line => line.ClientSendTime)];
        batch.Clear();
        if (lines.Count > 0)
            Old?.Invoke(lines);
    }

    public void Clear()
    {
        batch.Clear();
        expected = 0;
        IsAsking = IsComplete = false;
    }
}
