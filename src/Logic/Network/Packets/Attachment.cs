namespace Zorv.Network;

public class AttachmentGetRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Attachment_Get;
}

public class AttachmentGetResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Attachment_Get;
    public AccountAttachmentDB? AccountAttachmentDB { get; set; }
}

public class AttachmentEmblemListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Attachment_EmblemList;
}

public class AttachmentEmblemListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Attachment_EmblemList;
    public List<EmblemDB>? EmblemDBs { get; set; }
}

public class AttachmentEmblemAcquireRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Attachment_EmblemAcquire;
    public List<long>? UniqueIds { get; set; }
}

public class AttachmentEmblemAcquireResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Attachment_EmblemAcquire;
    public List<EmblemDB>? EmblemDBs { get; set; }
}

public class AttachmentEmblemAttachRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Attachment_EmblemAttach;
    public long UniqueId { get; set; }
}

public class AttachmentEmblemAttachResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Attachment_EmblemAttach;
    public AccountAttachmentDB? AttachmentDB { get; set; }
}
