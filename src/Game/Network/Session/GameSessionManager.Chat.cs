/*
 * Runs the chat connection on a child object that is active only between InitIrc and
 * DisconnectIrc. CreateChat, called from Initialize, must come first, then InitIrc, then
 * ConnectIrc as a routine; sending comes after that. Calls to the server pass through Try, which
 * turns a missing chat or a network failure into false.
 */
using System.Collections;
using System.Net.Sockets;

namespace Zorv.Network;

/// <summary>The club's chat, as the screens use it. What the connection refuses is told as false.</summary>
public sealed partial class GameSessionManager
{
    private IrcComponent? chat;

    public IrcState IrcState => chat == null ? IrcState.None : chat.State;

    private void CreateChat()
    {
        if (chat != null)
            return;
        var holder = new SceneObject("IrcClient", Transform);
        holder.SetActive(false);
        chat = holder.AddComponent<IrcComponent>();
    }

    public bool InitIrc(IrcServerConfig ircConfig) =>
        InitIrc(ircConfig, AssetHost.AccountServerId(), ZorvAccount.Instance.AccountInfo.Nickname, NetworkHost.RepresentCharacterId());

    public bool InitIrc(IrcServerConfig config, long accountId, string accountNickname, long characterId)
    {
        if (chat == null)
            return false;
        chat.SceneObject.SetActive(true);
        chat.Initialize(config, accountId, accountNickname, characterId);
        return true;
    }

    /// <summary>Ends when the server has let the player in, or has not.</summary>
    public IEnumerator ConnectIrc()
    {
        // Without InitIrc, or when already connected, the routine ends at once and changes
        // nothing.
        if (chat == null || !chat.IsInitialized || chat.IsConnected)
            yield break;
        chat.Connect();
        while (chat != null && chat.State is not (IrcState.ConnectFailed or IrcState.Registered or IrcState.Disconnected))
            yield return null;
        // The routine returns no result, so a caller reads IrcState afterwards. A failed attempt
        // also switches the holder off, and InitIrc is what switches it on again.
        if (IrcState != IrcState.Registered)
            DisconnectIrc();
        yield return null;
    }

    public bool DisconnectIrc()
    {
        if (chat == null || !chat.IsInitialized)
            return false;
        var isDone = Try(() =>
        {
            chat.Disconnect(IrcState.Disconnected);
            return true;
        });
        // The holder goes off even when the disconnect itself failed and false is returned.
        chat.SceneObject.SetActive(false);
        return isDone;
    }

    /// <summary>
    /// True means that the call raised no network error, not that the server let the player into
    /// the channel.
    /// </summary>
    public bool Join(string channel) => Try(() =>
    {
        chat!.Join(channel);
        return true;
    });

    /// <summary>Earlier lines than the so many that the screen holds.</summary>
    public bool RequestChatLog(int currentMessageCount) => Try(() => chat!.SendRawMessage($"!!{currentMessageCount}"));

    public bool SendChat(string message) => Try(() => chat!.SendChat(message));

    public bool SendSticker(long stickerId) => Try(() => chat!.SendSticker(stickerId));

    /// <summary>
    /// The null check here is what permits chat! in the callers' lambdas. Only IOException and
    /// SocketException become false; any other exception goes on to the caller.
    /// </summary>
    private bool Try(Func<bool> action)
    {
        if (chat == null)
            return false;
        try
        {
            return action();
        }
        catch (Exception error) when (error is IOException or SocketException)
        {
            Log.Warning($"The chat: {error.Message}");
            return false;
        }
    }
}
