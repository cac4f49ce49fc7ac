/*
 * Sends the completed tutorials and, when the answer names the same protocol, makes the sent list
 * the local one.
 */
using System.Collections;

namespace Zorv.Network;

/// <summary>Sends all completed tutorials.</summary>
public sealed class AccountSetTutorialNetworkTask : SessionTask
{
    public List<long> TutorialIds { get; set; } = [];

    protected override IEnumerator ProcessSession() => Run(new AccountSetTutorialRequest { TutorialIds = TutorialIds });

    protected override bool HandleMessage(Protocol protocol, string strMessage, byte[]? bytes)
    {
        var (answered, packet) = NetworkService.ParseReceivedString(strMessage);
        if (answered == Protocol.Account_SetTutorial)
        {
            // The result is not kept, as the list stored next is the one that was sent.
            Deserialize<AccountSetTutorialResponse>(packet);
            ZorvAccount.Instance.AccountInfo.TutorialCompletionIds = TutorialIds;
        }
        else
            HandleWebAPIError(answered, packet, true);
        // True is returned after an error as well.
        return true;
    }
}
