namespace Zorv.Network;

/// <summary>How many mails wait. The lobby asks by itself, so the player isn't told when it fails.</summary>
public sealed class MailCheckNetworkTask : SessionTask<MailCheckRequest, MailCheckResponse>
{
    protected override bool ShowsErrorPopup => false;

    protected override MailCheckRequest BuildRequest() => new();

    protected override void Apply(MailCheckResponse answer)
    {
        Account.MailBox.HandleMailCheckResponse(answer);
        if (answer.Count == 0)
            MailListNetworkTask.ForgetLetters();
    }
}
