namespace Zorv.Accounts { internal static class NamespaceHolder; }
namespace Zorv.App { internal static class NamespaceHolder; }
namespace Zorv.Assets { internal static class NamespaceHolder; }
namespace Zorv.Presentation { internal static class NamespaceHolder; }
namespace Zorv.Rules { internal static class NamespaceHolder; }
namespace Zorv.Screens { internal static class NamespaceHolder; }
namespace Zorv.Ui { internal static class NamespaceHolder; }
