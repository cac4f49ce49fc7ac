namespace Zorv.Accounts;

/// <summary>A group of messages that has arrived.</summary>
public sealed record ChirrupHistory
{
    /// <summary>Of the character that wrote it.</summary>
    public long ServerId { get; init; }

    public long MessageGroupId { get; init; }

    /// <summary>The player's answer; 0 for none.</summary>
    public long ChosenMessageId { get; set; }

    public bool IsRead { get; set; }

    public int NewMessageCount { get; set; }

    /// <summary>The student is still typing: what follows comes when she has finished.</summary>
    public bool IsFeedBack { get; init; }
}
