find_library(PCAP pcap REQUIRED)
target_link_libraries(${lib} PUBLIC ${PCAP})
