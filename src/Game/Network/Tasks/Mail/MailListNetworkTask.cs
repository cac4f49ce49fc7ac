namespace Zorv.Network;

public sealed class MailListResponseMessage(MailListResponse response, bool isLog, bool resetScroll)
    : AnswerMessage<MailListResponse>(WebAPIErrorCode.None, response)
{
    /// <summary>Of mails that were received.</summary>
    public bool IsLog { get; } = isLog;

    public bool ResetScroll { get; } = resetScroll;
}

/// <summary>The next page of the mailbox.</summary>
public sealed class MailListNetworkTask : SessionTask<MailListRequest, MailListResponse>
{
    public MailListRequest Request { get; } = new();

    /// <summary>For the list that shows the page.</summary>
    public bool ResetScroll { get; set; }

    protected override MailListRequest BuildRequest() => Request;

    protected override void Apply(MailListResponse answer)
    {
        Account.MailBox.HandleMailListResponse(answer.MailDBs, Request.IsReadMail, answer.Count);
        if (answer.Count == 0)
            ForgetLetters();
    }

    /// <summary>Nothing waits any more, so no badge says so.</summary>
    internal static void ForgetLetters()
    {
        NotificationFlag &= ~(ServerNotificationFlag.NewMailArrived | ServerNotificationFlag.HasUnreadMail);
        MessagingSystem.Instance.TriggerMessage(new RedDotChangedMessage());
    }

    protected override BaseMessage Done(MailListResponse answer) => new MailListResponseMessage(answer, Request.IsReadMail, ResetScroll);
}
