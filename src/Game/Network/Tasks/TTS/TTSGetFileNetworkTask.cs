namespace Zorv.Network;

public sealed class TTSGetFileResponseMessage(TTSGetFileResponse? response, WebAPIErrorCode error)
    : AnswerMessage<TTSGetFileResponse>(error, response);

/// <summary>Whether the voices that say the player's name are ready.</summary>
public sealed class TTSGetFileNetworkTask : SessionTask<TTSGetFileRequest, TTSGetFileResponse>
{
    protected override TTSGetFileRequest BuildRequest() => new();

    protected override BaseMessage Ended(WebAPIErrorCode error, TTSGetFileResponse? answer) => new TTSGetFileResponseMessage(answer, error);
}
