/*
 * Requests the completed tutorials and handles the raw answer itself: HandleMessage splits the
 * text and either stores the list or passes the packet to the error handling.
 */
using System.Collections;

namespace Zorv.Network;

/// <summary>Fetches the completed tutorials.</summary>
public sealed class AccountGetTutorialNetworkTask : SessionTask
{
    protected override IEnumerator ProcessSession() => Run(new AccountGetTutorialRequest());

    protected override bool HandleMessage(Protocol protocol, string strMessage, byte[]? bytes)
    {
        var (answered, packet) = NetworkService.ParseReceivedString(strMessage);
        // The protocol named in the answer decides, not the parameter; any other one is treated as
        // an error.
        if (answered == Protocol.Account_GetTutorial)
        {
            ZorvAccount.Instance.AccountInfo.TutorialCompletionIds = Deserialize<AccountGetTutorialResponse>(packet).TutorialIds ?? [];
            TaskManager.Instance.GetTask<TutorialTask>()?.TutorialCompletionIdsCheck();
        }
        else
            HandleWebAPIError(answered, packet, true);
        return true;
    }
}
