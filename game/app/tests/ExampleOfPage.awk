# All that a page shows of the bell in C++: first what it includes, then the rest.
/^```cpp/ { isCode = 1; block = ""; next }
/^```/ { if (isCode && block ~ /Bell(Settings|Controller|Status|State)/) code = code block; isCode = 0 }
isCode && /^#include/ { print; next }
isCode { block = block $0 "\n" }
END { printf "namespace dawn {\n%s}\n", code }
